import { Log } from "#scripts/client_core/reports/log";
import type { ShareConfigInfo } from "./propagate";

/** Content of one share. */
export class ShareConfig {
  title: string;
  image: string;

  /** `funcType` is the key of the occasion. */
  constructor(
    readonly funcType: string,
    readonly data: Partial<ShareConfigInfo>,
  ) {
    this.title = data.shareContent ?? "";
    this.image = data.sharePicUrl ?? "";
  }

  get shareId() {
    return this.data.sharePointId;
  }

  /** Replaces the first "#{key}" of each key in the title. */
  handleTitleRegExp(values: Record<string, string>) {
    for (const [key, value] of Object.entries(values))
      this.title = this.title.replace(`#{${key}}`, () => value);
    Log.d("[share debug] handleTitleRegExp ", this.title);
  }

  setTitle(text: string) {
    this.title = text;
  }

  setImage(address: string) {
    this.image = address;
  }
}
