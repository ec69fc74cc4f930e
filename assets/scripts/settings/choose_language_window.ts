import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { getGlobalSetting } from "#scripts/client_core/modules/game_tables";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";

/** `GlobalConfigData` row with the codes of the languages, a semicolon, and their names. */
const LANGUAGES_ROW = 8000021;

function getLanguages() {
  const [codes, names = []] = getGlobalSetting(LANGUAGES_ROW)
    .split(";")
    .map((list) => list.split(","));
  return codes.slice(0, names.length).map((code, index) => ({ code, name: names[index] }));
}

/** Lets the player choose the language, and restarts the game in it. */
@component("choose_language_window")
export class ChooseLanguageWindow extends PopUp {
  static readonly resPath = "prefab/hall/set_up/choose_language_window";

  override animType = AnimationType.None;

  @ncg("window.languages") list: Node;

  override onShow() {
    const [first] = this.list.children;
    for (const [index, { code, name }] of getLanguages().entries()) {
      const node = this.list.children[index] ?? this.list.addChild(GF.instantiate(first));
      const label = node.find("des")?.getComponent<Label>("Label");
      if (label) label.text = name;
      const button = node.getComponent<Button>("Button");
      const handler = {
        target: this.node,
        component: "choose_language_window",
        handler: "onClickLan",
        customEventData: code,
      };
      if (button) button.clickEvents = [handler];
    }
  }

  /** Asks before changing the language. "en_zh" stands for the English client with Chinese texts. */
  onClickLan(_touch: TouchEvent, code: string) {
    const [main, sub] = code.split("_");
    const language = main || "unkown";
    const subLanguage = sub || language;
    if (language === I18N.lang && subLanguage === I18N.subLang) return;
    const change = () => {
      I18N.setLang(language, subLanguage, true);
      // Keep the stored login, so that the game restarts with the same account.
      core.SDK.logoutAccount(false);
    };
    const btns = [{ content: "i18n_136" }, { content: "i18n_13687", callback: change }];
    GF.msgBox({ title: "i18n_13685", content: "i18n_13686", btns });
  }
}
