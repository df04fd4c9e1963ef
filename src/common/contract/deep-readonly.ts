/** For records received from another process. They are never modified, only replaced. */
export type DeepReadonly<T> = { readonly [Key in keyof T]: DeepReadonly<T[Key]> };
