import { ownEntry } from "./text-table";

/**
 * Replaces the placeholders in braces by their values. Placeholders without a value stay. Values are inserted
 * literally, even if a show is called "{workspace}" or "$&".
 */
export function fillText(
  template: string,
  values: { readonly [name: string]: string | number | undefined },
): string {
  return template.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    String(ownEntry(values, name) ?? placeholder),
  );
}
