#include "rules/LocalAIManager.h"

#include "engine/Entity.h"
#include "protocol/GameInMessagesFactory.h"

engine::Ref<LocalAIManager> LocalAIManager::Create() {
  engine::Ref<engine::Entity> object = engine::Entity::Create("LocalAIManager");
  object->Persist();
  return object->Add<LocalAIManager>();
}

LocalBot& LocalAIManager::AddBot(LocalRoom& room) {
  return *botList_.emplace_back(std::make_unique<LocalBot>(*this, room, BotCount() + 1));
}

void LocalAIManager::RemoveBot(const std::string& pid) {
  std::erase_if(botList_, [&](const auto& bot) { return bot->Pid() == pid; });
}

LocalBot* LocalAIManager::GetBotByPid(const std::string& pid) const {
  auto found = std::find_if(botList_.begin(), botList_.end(), [&](const auto& bot) { return bot->Pid() == pid; });
  return found == botList_.end() ? nullptr : found->get();
}

void LocalAIManager::ProcessMessage(std::vector<std::string> pids, News news) {
  messages_.push_back({std::move(pids), std::move(news)});
}

void LocalAIManager::OnFrame() {
  for (std::size_t count = messages_.size(); count > 0; --count) {
    const Message message = std::move(messages_.front());
    messages_.pop_front();
    const auto* turn = std::get_if<TurnNews>(&message.news);
    const auto packet = turn ? nullptr : GameInMessagesFactory::Decode(std::get<std::string>(message.news));
    for (const std::string& pid : message.pids) {
      LocalBot* bot = GetBotByPid(pid);
      if (bot && turn) bot->ProcessTurn(*turn);
      if (bot && packet) bot->ProcessMessage(*packet);
    }
  }
}
