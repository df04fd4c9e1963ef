import { ownEntry } from "./text-table";

/**
 * Puts the values in the place of their names in braces; a name without a value stays as written. The template is
 * read once, so a show that is called "{workspace}" or "$&" appears as it is called.
 */
export function fillText(
  template: string,
  values: { readonly [name: string]: string | number | undefined },
): string {
  return template.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    String(ownEntry(values, name) ?? placeholder),
  );
}
