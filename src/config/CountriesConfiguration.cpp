#include "config/CountriesConfiguration.h"

#include "engine/Unicode.h"
#include "localisation/QJLanguageManager.h"

std::string Country::GetName() const {
  const QJLanguageManager& texts = QJLanguageManager::Instance();
  if (texts.ContainsToken(name)) return QJLanguageManager::Instance().GetText(name);
  const std::string known = engine::Unicode::RegionName(id, LanguageCode(texts.Language));
  return known == id ? name : known;
}

int CountryComparer::Compare(const Country& a, const Country& b) const {
  if (a.id == top) return -1000;
  if (b.id == top) return 1000;
  return a.order != b.order ? a.order - b.order : engine::Unicode::Compare(a.GetName(), b.GetName());
}

static const Country& FindOr(const CountriesConfiguration::Map& map, const std::string& id, const char* other) {
  static const Country none;
  for (const std::string& key : {id, std::string(other)})
    if (auto found = map.find(key); found != map.end()) return found->second;
  return none;
}

const Country& CountriesConfiguration::GetCountryById(const std::string& id) const {
  return FindOr(CountryMap(), id, ANYWHERE);
}
const Country& CountriesConfiguration::GetCountryById2(const std::string& id) const {
  return FindOr(CountryMap2(), id, REST_OF_WORLD);
}

const CountriesConfiguration::Map& CountriesConfiguration::CountryMap() const {
  if (map_.empty())
    for (const Country& one : countries) map_.emplace(one.id, one);
  return map_;
}
const CountriesConfiguration::Map& CountriesConfiguration::CountryMap2() const {
  if (map2_.empty())
    for (const Country& one : countries)
      if (one.id2) map2_.emplace(*one.id2, one);
  return map2_;
}

void CountriesConfiguration::Sort(const Country& top) {
  const CountryComparer comparer{top.id};
  std::ranges::sort(countries, [&comparer](const Country& a, const Country& b) { return comparer.Compare(a, b) < 0; });
}
