import type { ComponentNames } from "#engine/component";
import type { Node } from "#engine/node";
import type { Suffixes } from "./node_parser_comp_map";

/**
 * Paths of the nodes in each prefab, by the prefab's path, and below each other component, by its name or
 * class. A build, `npm test` or `npm run types` generates the list.
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by that list
export interface PrefabNodes {}

/** Key of the property by which generated types refer a class to its entry in `PrefabNodes`. */
export declare const nodesKey: unique symbol;

/**
 * Type of that property in `Class`. It is empty, so that a class can have another entry than its parent class.
 */
// biome-ignore lint/suspicious/noEmptyInterface: see above
export interface NodesOf<_Key extends string, _Class> {}

/** Path that a class with this entry can bind. "" is its own node, and "this.field" the node of a field. */
export type NodePath<Key extends keyof PrefabNodes> = PrefabNodes[Key] | "" | `this.${string}`;

/**
 * Paths that a class can bind. Any string if `Path` is computed at run time, or if the class has no entry of
 * its own, because it is new.
 */
export type PathIn<Screen, Path> = string extends Path
  ? string
  : Screen extends { [nodesKey]?: NodesOf<infer Key, infer Class> }
    ? Class extends Screen
      ? Key extends keyof PrefabNodes
        ? NodePath<Key>
        : string
      : string
    : string;

/** First path of a range: "item1.icon" for "item[1-3].icon". */
type FirstPath<List> = List extends `${infer Before}[${infer Choices}]${infer After}`
  ? `${Before}${Choices extends `${infer First}${"," | "-"}${string}` ? First : Choices}${After}`
  : List;

/** Values that a class can use for the option `list`. Of a range, only the first path is checked. */
export type ListIn<Screen, List> = List extends string
  ? FirstPath<List> extends PathIn<Screen, List>
    ? List
    : PathIn<Screen, List>
  : readonly (PathIn<Screen, Item<List>> | null)[];

type Item<List> = List extends readonly (infer Path)[] ? Path : List;

type ValueByPath<Path> = Path extends `${string}.${infer Rest}`
  ? ValueByPath<Rest>
  : Path extends `${string}:${infer Suffix extends keyof Suffixes}`
    ? Suffixes[Suffix]
    : Node;

type ValueByType<Type> = Type extends abstract new (
  ...args: never[]
) => infer Value
  ? Value
  : Type extends keyof ComponentNames
    ? ComponentNames[Type]
    : Type extends "Node"
      ? Node
      : unknown;

type SingleValue<Path, Type> = string extends Path
  ? unknown
  : Type extends undefined
    ? ValueByPath<Path>
    : ValueByType<Type>;

/** Type of the value that a binding with these options puts into its field. */
export type BoundValue<Path, List, Type> = [List] extends [never]
  ? SingleValue<Path, Type>
  : SingleValue<Item<List>, Type>[];

/** The class, if its field can hold the value. Private and protected fields can't be checked. */
export type WithField<Screen, Field extends string, Value> = Field extends keyof Screen
  ? Screen extends { [Name in Field]?: Value }
    ? Screen
    : { [Name in Field]?: Value }
  : Screen;
