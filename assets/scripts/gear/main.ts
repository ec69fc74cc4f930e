/** What the player wears beside his gloops: weapon and armour, skill books, pets. */
import "./gamedata_equip";
import "./gamedata_skill";
import "./gamedata_partner";
