/* The temple's module, which starts with the game. */
import "./role_temple";
