/** Makes the bridge available to page code as a global that no script can replace. */
export function expose(name: string, bridge: object): void {
  Object.defineProperty(globalThis, name, { value: bridge, enumerable: true });
  // Zod leaves these globals behind. The page has its own copy of Zod.
  Reflect.deleteProperty(globalThis, "__zod_globalConfig");
  Reflect.deleteProperty(globalThis, "__zod_globalRegistry");
}
