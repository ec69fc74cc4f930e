/* The roster's screens. Its data managers start with the game: they stand in the first chunk. */
import "./personal_role_item";
import "./personal_role_star";
