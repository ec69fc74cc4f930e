/** Every player begins with this gloop. It stands in for whoever shows none. */
export const FIRST_GLOOP = 19010001;
