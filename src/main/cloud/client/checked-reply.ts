/*
 * Checks replies against a schema and turns a mismatch into an error that names fields but never
 * their values.
 */
import type * as z from "zod";
import { CloudAuthClientError, type CloudAuthStage } from "../cloud-auth-client-error";
import { CloudPackageListSchema, CloudPackageSummarySchema } from "./package-list-schema";

/** Fields that a support code may name. Any other key of a reply could contain private text. */
const NAMEABLE_FIELDS = new Set([
  ...Object.keys(CloudPackageListSchema.shape),
  ...Object.keys(CloudPackageSummarySchema.shape),
]);

const MAX_NAMED_FIELDS = 8;

export function parse<Schema extends z.ZodType>(
  schema: Schema,
  value: unknown,
  stage: CloudAuthStage,
): z.output<Schema> {
  // `safeParse` doesn't throw, so zod's own error, with its messages, stays here.
  const { success, data, error } = schema.safeParse(value);
  if (success) return data;
  throw new CloudAuthClientError("invalid_response", { stage, invalidFields: namedFields(error) });
}

function namedFields({ issues }: z.ZodError): readonly string[] {
  // Array positions are numbers and drop out: `["packages", 0, "jobId"]` becomes `packages.jobId`.
  const paths = issues.map(({ path }) =>
    path.filter((part) => typeof part === "string" && NAMEABLE_FIELDS.has(part)).join("."),
  );
  // The same fault in many rows is named once. Paths without a nameable part are empty and are
  // removed before the limit counts.
  return [...new Set(paths)].filter(Boolean).slice(0, MAX_NAMED_FIELDS);
}
