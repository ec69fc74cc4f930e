/** Every player starts with this gloop. It is also shown for players who haven't chosen one. */
export const FIRST_GLOOP_ID = 19010001;
