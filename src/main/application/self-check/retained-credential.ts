/*
 * Diagnoses a sealed account in two stages. The system's storage first opens the value directly,
 * which shows its envelope even if it belongs to another namespace. Then the secret storage
 * decrypts it by its own rules, and each field is tested against the schema. Each stage prints
 * booleans and a channel name, and the envelope line appears before any rejection.
 */
import type { SecureStorage } from "../../../shell/contract";
import { StoredCredentialSchema } from "../../cloud/sign-in/cloud-credential-store";
import { PRODUCTION_NAMESPACE } from "../../program/maker-namespace";
import type { SecretStorage } from "../../secrets/secret-storage";

type Keys = {
  readonly secrets: SecretStorage;
  readonly secureStorage: SecureStorage;
  readonly namespace: string;
};

/**
 * Prints what is wrong with the account of a failed import: who can decrypt it, and which of its fields are valid.
 * Never prints their content.
 */
export async function checkRetainedCredential(
  sealed: Uint8Array,
  { secrets, secureStorage, namespace }: Keys,
): Promise<void> {
  // A failure becomes null here, so that the envelope line is still printed, with false for each
  // fact and `unknown` as the channel.
  const opened = await secureStorage.decrypt(sealed).catch(() => null);
  const envelope = fieldsOf(opened?.plaintext);
  print("ENVELOPE", {
    currentDecrypt: opened !== null,
    json: envelope !== null,
    version: envelope?.schemaVersion === 1,
    namespace: envelope?.namespace === namespace,
    plaintext: typeof envelope?.plaintext === "string",
    knownChannel: channelOf(envelope?.namespace),
  });

  // The original error is dropped, and the fixed code tells this case from unreadable JSON.
  const credential = await secrets.decrypt(sealed).catch(() => {
    throw new Error("DODAZEZEV_MIGRATION_CREDENTIAL_ENVELOPE_REJECTED");
  });
  const fields = fieldsOf(credential.plaintext);
  if (!fields) throw new Error("DODAZEZEV_MIGRATION_CREDENTIAL_JSON_REJECTED");
  // Each field is parsed alone, so one invalid field doesn't hide the state of the others. A
  // missing field is tested as undefined.
  const soundness = Object.entries(StoredCredentialSchema.shape).map(([name, schema]) => [
    name,
    schema.safeParse(fields[name]).success,
  ]);
  const complete = StoredCredentialSchema.safeParse(fields).success;
  print("SCHEMA", { ...Object.fromEntries(soundness), complete });
}

function print(what: string, facts: Readonly<Record<string, boolean | string>>): void {
  console.log(`DODAZEZEV_MIGRATION_CREDENTIAL_${what} ${JSON.stringify(facts)}`);
}

/** Returns null unless the text is a JSON object. */
function fieldsOf(text: string | undefined): Readonly<Record<string, unknown>> | null {
  try {
    const value = JSON.parse(text ?? "");
    // `typeof null` is also "object", so the JSON text `null` passes this test but still gives
    // null.
    return typeof value === "object" ? value : null;
  } catch {
    return null;
  }
}

/**
 * Needs an exact match: the production namespace followed by `.dev` gives `.dev`, and any other
 * value gives `unknown` without being printed.
 */
function channelOf(namespace: unknown): string {
  if (namespace === PRODUCTION_NAMESPACE) return "production";
  const others = [".dev", ".staging", ".production-canary"];
  return others.find((suffix) => namespace === `${PRODUCTION_NAMESPACE}${suffix}`) ?? "unknown";
}
