import { headOf } from "../inhabitants/faces";
import type { Person } from "../inhabitants/people";

/** Name, power and head, as the records of the land hold them. */
export function landFaceOf({ id, face }: Person) {
  return {
    PlayerUid: id,
    Name: face.name,
    Fp: face.power,
    ...headOf(face),
  };
}
