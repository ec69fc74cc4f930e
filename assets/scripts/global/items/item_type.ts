/** Item types that some code treats specially, numbered as in the item table. There are others. */
export enum ItemType {
  normal = 1,
  equip = 3,
  partner = 4,
  skill = 5,
  Hero = 6,
  Artifact = 13,
  Wing = 15,
  WingDebris = 16,
  LinkageCard = 17,
  Fashion = 18,
  Mount = 19,
  SeniorWing = 23,
}
