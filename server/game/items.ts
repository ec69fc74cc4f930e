/** Items that the rules name. */
export const GEM = 11011001;
export const COIN = 11011002;
export const EXPERIENCE_CRYSTAL = 11012001;
export const TALENT_POINT = 11022001;
export const BREAKTHROUGH_POINT = 11022002;
