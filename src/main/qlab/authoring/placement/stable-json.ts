import { isJsonObject } from "@lanternquill/projection-core/validation/json-values";

/**
 * Serialises equal values to the same text, whatever the order of their members. An absent value equals only
 * another absent one.
 */
export function stableJson(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(stableJson).join(",")}]`;
  if (!isJsonObject(value)) return JSON.stringify(value) ?? "undefined";
  const members = Object.keys(value).sort();
  return `{${members.map((name) => `${JSON.stringify(name)}:${stableJson(value[name])}`).join(",")}}`;
}
