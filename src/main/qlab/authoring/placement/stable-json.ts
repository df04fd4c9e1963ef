import { isJsonObject } from "@lanternquill/projection-core/show-package/json-values";

/**
 * One text for equal records, to compare them by. Members are ordered by UTF-16 code units. An absent value is
 * equal to nothing but an absent value.
 */
export function stableJson(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(stableJson).join(",")}]`;
  if (!isJsonObject(value)) return JSON.stringify(value) ?? "undefined";
  const members = Object.keys(value).sort();
  return `{${members.map((name) => `${JSON.stringify(name)}:${stableJson(value[name])}`).join(",")}}`;
}
