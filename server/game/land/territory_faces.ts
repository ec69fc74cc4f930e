import type { Person } from "../inhabitants/people";

/** Name, power and head, as the records of the land hold them. */
export function faceOf({ id, name, power, record }: Person) {
  const { StringPropMgr, DecorateManager } = record;
  return {
    PlayerUid: id,
    Name: name,
    Fp: power,
    ImageUrl: StringPropMgr.image_url,
    GloopImage: StringPropMgr.gloop_image,
    UsingAvatar: DecorateManager.UsingAvatar,
  };
}
