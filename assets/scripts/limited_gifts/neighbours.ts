import { bus } from "#scripts/client_core/business";

/* Looked up when they are needed, and missing while their features are. */

const service = <Service>(name: string) => bus.getModule(name as never, false) as Service | undefined;

export const isGuiding = () => service<{ isGuiding(): boolean }>("GuideManager")?.isGuiding() ?? false;

/** Fights and maps that no window may cover. */
export const isPlayerBusy = () =>
  Boolean(
    service<{ isInGvgScene(): boolean }>("GameDataGVG")?.isInGvgScene() ||
      service<{ bFighting: boolean }>("tiangong_data")?.bFighting,
  );
