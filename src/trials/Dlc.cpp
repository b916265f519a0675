#include "trials/Dlc.h"

#include "config/ConfigurationController.h"
#include "engine/Bundle.h"
#include "engine/Http.h"
#include "engine/Input.h"
#include "engine/Template.h"

COMPONENT(Dlc)

void Dlc::OnStart() {
  engine::Input::OnSpaceKey().Add(this, &Dlc::SpawnDice);
  Start(GetBundle());
}

void Dlc::OnDestroy() { engine::Input::OnSpaceKey().Remove(this, &Dlc::SpawnDice); }

engine::Routine Dlc::GetBundle() {
  const std::string& servers = ConfigurationController::Instance().BaseConfiguration().CloudfrontBaseAddress;
  const engine::HttpReply reply = co_await engine::Http::Download(servers + Url);
  if (reply.IsContent()) bundle = engine::Bundle::Read("dlc", reply.text);
}

void Dlc::SpawnDice() {
  if (!bundle) return;
  if (const auto dice = bundle->Load<engine::Template>("AquaDice")) dice->Make();
}
