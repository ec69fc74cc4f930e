/**
 * Constants shared by name. The module that registers one also declares its type:
 *
 *     regConst({ SERVER_I18N: 3002 });
 *     declare module "./const" {
 *       interface Constants {
 *         SERVER_I18N: number;
 *       }
 *     }
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules
export interface Constants {}

export const Const = {} as Readonly<Constants>;

export function regConst(values: Partial<Constants>) {
  Object.assign(Const, values);
}
