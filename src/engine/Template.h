#pragma once
// Looks are data: templates are XML files under assets/ that say which entities, components and fields there are.
//
//   <entity name="Panel" rect="centre 900x400">       a child of the entity around it
//     <Image sprite="ui/panel" slice="40"/>           a component with its fields
//     <Button click="CloseClicked"/>                  an event, bound to an operation of a component here or above
//     <include template="ui/Close" name="Close"/>     another template, as a child
//   </entity>
//
// Attributes of an entity: name, tag, active, position, angles, scale, and rect with pivot (see Rects below).
// A Ref is a path of names: "Panel/Title" from the component's own entity, "../Title", "." for itself; lists are
// separated by ";", and a path that ends with "/*" takes all children.
//
// Rects: WHERE [WIDTHxHEIGHT [X,Y]]. WHERE is centre, top, top-left, left, ... (pivot there, too), "top-wide",
// "centre-wide" or "bottom-wide" (stretched across), "left-tall", "centre-tall" or "right-tall" (stretched
// along), or "fill", which takes the distances "LEFT,TOP,RIGHT,BOTTOM" to the parent's edges.
//
// A name of another template, a picture or a sound that begins with "./" means the one beside this file.
//
// Records are written as "name=value name=value", enums by their words.
//
// A component class says in its .cpp COMPONENT(WaitingLayer), and in its class FIELDS(...) and OPERATIONS(...). All
// three come with Component.h.
//
//   <include template="ui/Button" name="Play">        with other values inside it, and a derived class for its base:
//     <in path="Text"><Label token="PLAY"/></in>
//     <ColorButton as="PriceButton" price="5"/></include>

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Entity.h"

namespace engine {

namespace detail {
struct TemplateFile;
}  // namespace detail

// A template from a file. Fields of this type are filled with the name of a file.
class Template {
 public:
  Template() = default;
  // By path without extension. A missing one is none, and the log tells it once; one that can't be read throws, with
  // file, line and reason.
  static Template Find(std::string_view path);

  explicit operator bool() const { return file_ != nullptr; }
  const std::string& Name() const;
  // Under a parent, or in the active scene. Creation hooks run once the whole tree stands.
  Ref<Entity> Make(const Ref<Entity>& parent = {}) const;
  // A template of a text; `name` stands in errors.
  static Template Read(std::string_view name, std::string text);
  // Files are kept once read; tests that change them ask for a new look.
  static void ForgetAll(std::string_view folder = "");

 private:
  friend struct WorldParts;
  friend struct detail::TreeBuilder;
  // Calls `enter` once all is made, before the first hook; when something can't be made it throws instead.
  void MakeScene(Scene& scene, const std::function<void()>& enter) const;

  std::shared_ptr<const detail::TemplateFile> file_;
};

// A copy of a live object with its fields, its children and what its template bound.
Ref<Entity> Copy(const Ref<Entity>& source, const Ref<Entity>& parent = {});

// Fills a value from the text of a template's attribute; throws when it can't be read.
void ReadValue(void* value, const Type& type, std::string_view text);

namespace detail {

// What "Rating(4)" names, on that entity or the nearest above; throws when there is none. `told` is the type of what
// the event tells, null for nothing.
BoundListener FindOperation(const Entity& from, std::string_view text, const Type* told);
// With the fixed argument where there is one, else with what the event tells.
void RunOperation(Component& component, const Operation& operation, const std::string* fixed, void* told);

template <>
struct TypeMaker<Template> {
  static const Type* Get();
};

}  // namespace detail
}  // namespace engine
