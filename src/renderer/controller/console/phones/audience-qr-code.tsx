import { create } from "qrcode";

type AudienceQrCodeProps = { readonly link: string; readonly label: string };

/** Width of the white border that QR readers need, in modules (the squares of the code). */
const QUIET_ZONE = 4;

export function AudienceQrCode({ link, label }: AudienceQrCodeProps) {
  const { modules } = create(link, { errorCorrectionLevel: "M" });
  const side = modules.size + 2 * QUIET_ZONE;
  const dark = [...modules.data.keys()]
    .filter((module) => modules.data[module])
    .map((module) => `M${module % modules.size} ${Math.floor(module / modules.size)}h1v1h-1z`);
  return (
    <svg
      className="audience-qr-code"
      role="img"
      aria-label={label}
      viewBox={`${-QUIET_ZONE} ${-QUIET_ZONE} ${side} ${side}`}
    >
      <path d={dark.join("")} />
    </svg>
  );
}
