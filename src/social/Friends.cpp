#include "social/Friends.h"

#include "foundation/Texts.h"

InvitableFriend::InvitableFriend(std::string pid, std::string snuid, std::string name, std::int64_t coins,
                                 FriendTypeEnum friendType, int snAvatarId)
    : AbstractFriend{std::move(pid), std::move(name), 0, std::move(snuid), "", snAvatarId},
      Coins(coins),
      FriendType(friendType) {
  Snid = Utils::IsBlank(Snuid) ? 0 : 1;
}
