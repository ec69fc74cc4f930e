/** Calls a function again and again until it returns false, undefined or another falsy value. */
export function repeatWhile(step: () => unknown) {
  let isSuccessful = true;
  while (isSuccessful) isSuccessful = Boolean(step());
}
