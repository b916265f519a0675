#pragma once
// The parts of the loading scene that steps use.

#include "engine/Component.h"

class LoginButtonHolderComponent;

class LoadingComponentHolder : public engine::Component {
 public:
  const engine::Ref<LoginButtonHolderComponent>& GetLoginButtonHolderComponent() const {
    return loginButtonHolderComponent_;
  }

 protected:
  void OnCreate() override;
  void OnStart() override { Start(RaiseBar()); }

 private:
  engine::Routine RaiseBar();

  engine::Ref<LoginButtonHolderComponent> loginButtonHolderComponent_;

  FIELDS(loginButtonHolderComponent_)
};
