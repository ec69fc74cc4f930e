export function findChromium(): string | undefined;
export const BROWSER_ADVICE: string;
export function requireChromium(): string;
export function installChromium(): void;
