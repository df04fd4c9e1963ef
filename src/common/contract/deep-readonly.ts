/** A record that crossed a border is never changed, only replaced. */
export type DeepReadonly<T> = { readonly [Key in keyof T]: DeepReadonly<T[Key]> };
