import { UIModules } from "./ui";
import type { DependentAsset } from "./view_proxy";

/** A window without its own class: the fields of a plain window, and the path of its prefab. */
export interface CustomView {
  resPath: string;
  dependentAssets?: DependentAsset[];
  [field: string]: unknown;
}

/** Windows that are defined by their fields alone. */
export class ViewCustomClass {
  private readonly views = new Map<string, CustomView>();

  regStaticProps(name: string, view: CustomView) {
    this.views.set(name, view);
  }

  getStaticProps(name: string) {
    return this.views.get(name);
  }
}

export const ViewCustom = new ViewCustomClass();

UIModules.setModule("ViewCustom", ViewCustom);

declare module "./ui" {
  interface UIServices {
    ViewCustom: ViewCustomClass;
  }
}
