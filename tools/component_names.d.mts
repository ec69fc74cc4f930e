import type { Plugin } from "vite";
import type { ComponentName } from "../engine/component";

export function findComponentNames(folders: string[]): ComponentName[];
export function writeComponentNames(): void;
export function componentNames(): Plugin;
