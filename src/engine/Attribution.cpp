#include "engine/Attribution.h"

#include "engine/Routine.h"
#include "engine/Service.h"

namespace engine {
namespace {

// Nobody was led to a desktop.
class DesktopAttribution : public Attribution {
 public:
  void Start(const std::string&) override {
    Post([] { The<Attribution>().OnConversionData.Raise(R"({"install_type":"organic"})"); });
  }
  void SetCustomerId(const std::string&) override {}
};

}  // namespace

std::unique_ptr<Attribution> Attribution::Desktop() { return std::make_unique<DesktopAttribution>(); }

}  // namespace engine
