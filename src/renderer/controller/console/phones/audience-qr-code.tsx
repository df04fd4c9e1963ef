import { create } from "qrcode";
import type { DodazezevCopy } from "../../../../common/texts/dodazezev-copy";

type AudienceQrCodeProps = {
  readonly link: string;
  readonly copy: Pick<DodazezevCopy, "audienceQrLabel" | "audienceQrTooLong">;
};

/** Width of the white border that QR readers need, in modules (the squares of the code). */
const QUIET_ZONE = 4;

export function AudienceQrCode({ link, copy }: AudienceQrCodeProps) {
  const modules = qrModules(link);
  if (modules === null) return <p role="status">{copy.audienceQrTooLong}</p>;
  const side = modules.size + 2 * QUIET_ZONE;
  const dark = [...modules.data.keys()]
    .filter((module) => modules.data[module])
    .map((module) => `M${module % modules.size} ${Math.floor(module / modules.size)}h1v1h-1z`);
  return (
    <svg
      className="audience-qr-code"
      role="img"
      aria-label={copy.audienceQrLabel}
      viewBox={`${-QUIET_ZONE} ${-QUIET_ZONE} ${side} ${side}`}
    >
      <path d={dark.join("")} />
    </svg>
  );
}

/** Returns null if the link doesn't fit into a QR code. */
function qrModules(link: string) {
  try {
    return create(link, { errorCorrectionLevel: "M" }).modules;
  } catch {
    return null;
  }
}
