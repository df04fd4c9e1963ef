/** The maker's reversed domain. All names by which the system identifies this application begin with it. */
export const MAKER_PREFIX = "com.lanternquill.";

export const PRODUCTION_NAMESPACE = `${MAKER_PREFIX}riduvedir-edovariru`;

const NAME_WITHIN_MAKER = /^[a-z0-9.-]+$/;

export function isSecretNamespace(text: string): boolean {
  return text.startsWith(MAKER_PREFIX) && NAME_WITHIN_MAKER.test(text.slice(MAKER_PREFIX.length));
}
