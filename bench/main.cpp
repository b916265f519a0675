#include <fmt/format.h>

#include "Ratio.h"

namespace {

class Lines : public benchmark::BenchmarkReporter {
 public:
  bool ReportContext(const Context&) override { return true; }
  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      if (run.error_occurred) {
        fmt::print("{:<40} failed: {}\n", run.benchmark_name(), run.error_message);
        continue;
      }
      double ratio = run.counters.at("ratio"), limit = run.counters.at("limit");
      fmt::print("{:<40} {:6.2f}   limit {:.2f}{}\n", run.run_name.function_name, ratio, limit,
                 ratio > limit ? "   TOO SLOW" : "");
    }
  }
};

}  // namespace

int main(int argc, char** argv) {
  benchmark::Initialize(&argc, argv);
  Lines lines;
  benchmark::RunSpecifiedBenchmarks(&lines);
}
