import { headOf } from "../inhabitants/faces";
import type { Person } from "../inhabitants/people";

/** Name, power and picture, with the field names that the records of the lands use. */
export function landFaceOf({ id, face }: Person) {
  return {
    PlayerUid: id,
    Name: face.name,
    Fp: face.power,
    ...headOf(face),
  };
}
