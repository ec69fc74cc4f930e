import type { Person } from "../inhabitants/people";

/** Name, power and head, as the records of the land hold them. */
export function landFaceOf({ id, face }: Person) {
  return {
    PlayerUid: id,
    Name: face.name,
    Fp: face.power,
    ImageUrl: face.picture,
    GloopImage: face.gloopPicture,
    UsingAvatar: face.frame,
  };
}
