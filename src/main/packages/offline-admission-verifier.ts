import * as z from "zod";

/** Data for checking a show's password without the cloud. Doesn't contain the password. */
export const OfflineAdmissionVerifierSchema = z.strictObject({
  algorithm: z.literal("sha256-salted-sha256-v1"),
  /** The hash includes the salt exactly as written, so keep its upper and lower case. */
  salt: z.string().regex(/^[A-Fa-f0-9]{8,128}$/),
  hash: z.string().regex(/^[a-f0-9]{64}$/),
});

export type OfflineAdmissionVerifier = Readonly<z.infer<typeof OfflineAdmissionVerifierSchema>>;

export function sameOfflineAdmission(
  left: OfflineAdmissionVerifier | null | undefined,
  right: OfflineAdmissionVerifier | null | undefined,
): boolean {
  if (!left || !right) return !left && !right;
  return left.algorithm === right.algorithm && left.salt === right.salt && left.hash === right.hash;
}
