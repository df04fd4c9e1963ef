/** Gives page code its bridge, for the life of the page: no script can replace or change it. */
export function expose(name: string, bridge: object): void {
  Object.defineProperty(globalThis, name, { value: bridge, enumerable: true });
  // The validators leave their settings in the global scope. The page has its own.
  Reflect.deleteProperty(globalThis, "__zod_globalConfig");
  Reflect.deleteProperty(globalThis, "__zod_globalRegistry");
}
