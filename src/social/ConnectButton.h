#pragma once
// Connects a guest with the social network, and is busy until that has ended. Stands on a button of the template:
//
//   <include template="ui/Button" name="Connect"><ColorButton click="ConnectFb"/><ConnectButton/></include>

#include "engine/Component.h"

class ConnectButton : public engine::Component {
 public:
  void ConnectFb();

 protected:
  void OnEnable() override { Free(); }

 private:
  void Free();

  OPERATIONS(ConnectFb)
};
