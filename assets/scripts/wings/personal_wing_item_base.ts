import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Base class for the parts of the wing list. The list passes each part its data. */
export abstract class PersonalWingItemBase<Data> extends BaseComponent {
  initData({ itemData }: { itemData: Data }) {
    this.initParse();
    this.show(itemData);
  }

  protected abstract show(data: Data): void;
}
