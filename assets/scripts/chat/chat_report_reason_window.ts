import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GF } from "#scripts/global/definitions/global_functions";
import { setNameText } from "#scripts/global/widgets/name_text";
import { PopUp } from "#scripts/global/windows/pop_up";
import { ChatReportReason } from "#scripts/protocol/chat_codes";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import type { MenuRecord } from "./chat_popup_menu";
import { ChatMgr } from "./gamedata_chat";

const { Advertisement, Insult, Pornographic, Illegal, Politically, OtherReasons } = ChatReportReason;
const REASONS = [Advertisement, Insult, Pornographic, Illegal, Politically, OtherReasons];
const THANKS_TEXT = "i18n_31500018";

/** Asks for a reason before a message is reported. */
@component("chat_report_reason_window")
export class ChatReportReasonWindow extends PopUp {
  static readonly resPath = "prefab/hall/chat/chat_report_reason_window";

  @ncg("window.said.name:lab") nameLabel: Label;
  @ncg("window.said.text:lab") textLabel: Label;
  @ncg({ path: "window.reasons.list", type: "ToggleContainer" }) reasons: ToggleContainer;
  private record: MenuRecord;

  override onShow(record: MenuRecord) {
    this.record = record;
    setNameText(this.nameLabel, record.nickName);
    this.textLabel.notI18n$ = true;
    this.textLabel.text = record.content;
  }

  @ccg("window.report")
  onClickReport() {
    const reason = REASONS[this.reasons.index] ?? OtherReasons;
    const thank = () => {
      GF.showTip(THANKS_TEXT);
      if (this.isAlive) this.close();
    };
    // Ignore errors, because the player has already seen why the report was refused.
    return runExclusively(this, () => ChatMgr.report(this.record.message, [reason]).then(thank, () => {}));
  }
}
