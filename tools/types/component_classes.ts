import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { ComponentName } from "../../engine/component.ts";

export const projectFolder = join(import.meta.dirname, "../..");

/** A component that a class adds to one of its nodes: the node's path, and the component's name or class. */
export type AddedComponent = [path: string, component: string];

/** A class that is registered as a component, has a prefab or binds nodes. */
export interface ComponentClass {
  /** Path of its file in the project, without the extension. */
  module: string;
  className: string;
  /** Name of its type parameter, such as "Row". */
  typeParameter?: string;
  parentName?: string;
  /** Position of `className` in the file, from 0. */
  line: number;
  column: number;
  /** Whether the generated types can extend it. */
  isExtensible: boolean;
  /** Name under which it is registered. */
  name?: ComponentName;
  /** Path of its prefab. */
  resPath?: string;
  /** Components that it adds to its nodes or binds. */
  addedComponents: AddedComponent[];
}

const CLASS = /(?:\bcomponent\("([^"]+)"\)\W+|^ *)(export )?(?:default |abstract )*class (\w+)/gm;
const TYPE_PARAMETER_AND_PARENT = /^(?:<(\w+)[^,{>]*>)? extends (\w+)/;
const BOUND_COMPONENT = /@ncg\(\{\s*(?:path|list): ["`]([^"`]+)["`][^}]*?\b(?:comp|type): "?(\w+)/g;
const ADDED_COMPONENT = /addScriptComponent(?:<\w+>)?\(this\.(\w+), "?(\w+)/g;

/** Finds the components in these folders of the project. */
export function getComponentClasses(folders: string[]) {
  return folders.flatMap((folder) =>
    readdirSync(join(projectFolder, folder), { recursive: true, encoding: "utf8" })
      .filter((file) => file.endsWith(".ts"))
      .flatMap((file) => readClasses(`${folder}/${file.replaceAll("\\", "/")}`)),
  );
}

function readClasses(file: string): ComponentClass[] {
  const code = readFileSync(join(projectFolder, file), "utf8");
  // Skip most files quickly, because this runs after each change during development.
  if (!/\bcomponent\("|@[nc]cg\(| resPath/.test(code)) return [];
  const matches = [...code.matchAll(CLASS)];
  return matches.flatMap((match, index) => {
    const [text, name, exported, className] = match;
    const end = match.index + text.length;
    const before = code.slice(0, end - className.length).split("\n");
    const body = code.slice(end, matches[index + 1]?.index);
    const [, typeParameter, parentName] = TYPE_PARAMETER_AND_PARENT.exec(body) ?? [];
    const resPath = /\bstatic [a-z ]*resPath(?:: string)? = "([^"]+)"/.exec(body)?.[1];
    if (!name && !resPath && !/@[nc]cg\(/.test(body)) return [];
    return {
      module: file.slice(0, -".ts".length),
      className,
      typeParameter,
      parentName,
      line: before.length - 1,
      column: before[before.length - 1].length,
      // The generated types can't extend a default export, or a class with several type parameters.
      isExtensible: exported !== undefined && !text.includes(" default ") && parentName !== undefined,
      name: name as ComponentName | undefined,
      resPath,
      addedComponents: findAddedComponents(body),
    };
  });
}

function findAddedComponents(body: string) {
  const bound = [...body.matchAll(BOUND_COMPONENT)].map(([, path, type]): AddedComponent => [path, type]);
  const added = [...body.matchAll(ADDED_COMPONENT)].flatMap(([, field, type]): AddedComponent[] => {
    const binding = new RegExp(`@ncg\\((?:\\{ path: )?"([^"]+)"[^;]*\\) ${field}\\b`).exec(body);
    const path = field === "node" ? "" : binding?.[1];
    return path === undefined ? [] : [[path, type]];
  });
  return [...bound, ...added];
}

/** Returns the key of the class's nodes in `PrefabNodes`. */
export const getNodesKey = ({ resPath, name, className }: ComponentClass) => resPath ?? name ?? className;
