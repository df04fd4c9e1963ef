/*
 * Shows the link for the current show's job together with its confirmation status, a retry button,
 * and buttons to copy the link or draw it as a QR code. The link and the status come from two
 * different places in the snapshot and are matched by job id. A refresh asks the cloud through the
 * bridge, but its boolean result never changes the status shown here, which follows the snapshot.
 * While the snapshot lists no link for the job, a button that opens the cloud deployment takes the
 * place of the link field.
 */
import { useEffect, useState } from "react";
import type { ControllerBridge } from "../../../../common/contract/controller-bridge";
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";
import { audienceLinkCopy } from "../../../../common/texts/phone-control-copy";
import { bindAudienceLinkRefresh } from "../../shows/audience-link-refresh";
import { AudienceQrCode } from "./audience-qr-code";
import type { PhonePanelProps } from "./use-phone-panel";

type AudienceLinkBridge = Pick<ControllerBridge, "refreshAudienceUrl">;

/** Link with which the audience's phones follow the show. It can only be copied after the cloud has confirmed it. */
export function AudienceLinks({ snapshot, options: { bridge, runPhoneAction } }: PhonePanelProps) {
  const { locale, package: show, cloudPackages, cloudStatus } = snapshot;
  const copy = dodazezevCopy(locale);
  const linkCopy = audienceLinkCopy(locale);
  const [isQrShown, setIsQrShown] = useState(false);

  const jobId = show?.jobId;
  const link = cloudPackages.packages.find((listed) => listed.jobId === jobId)?.audienceUrl;
  const linkState = cloudPackages.audienceLink;
  // The status belongs to one job. After a switch from job A to job B, a record that still names A
  // counts as "unverified", so a confirmation for the old show can't enable the buttons for the
  // new link.
  const status = linkState && linkState.jobId === jobId ? linkState.status : "unverified";
  const isVerified = !!link && status === "verified";

  // Whatever the binding returns becomes the effect's cleanup, so a change of job or bridge ends
  // the old binding before a new one starts. Without a job nothing is bound.
  useEffect(() => {
    if (jobId) return bindAudienceLinkRefresh(() => void refreshLink(bridge));
  }, [bridge, jobId]);

  const toggleQr = async () => {
    // Hiding is immediate, while showing waits for a successful refresh. This flag alone doesn't
    // draw the code: rendering also needs `isVerified`, so the code disappears as soon as a
    // snapshot withdraws the confirmation.
    if (isQrShown) setIsQrShown(false);
    else if (await refreshLink(bridge)) setIsQrShown(true);
  };

  return (
    <>
      <div className="phone-panel__status">
        {!isVerified && (
          <p id="audience-link-status" className="phone-panel__detail" role="status">
            {linkCopy[status === "verified" ? "unverified" : status]}
          </p>
        )}
        <button
          type="button"
          id="refresh-audience-url"
          className="lnq-operator-button"
          disabled={status === "checking"}
          onClick={() => void refreshLink(bridge)}
        >
          {linkCopy.retry}
        </button>
      </div>
      {link ? (
        <>
          <label className="phone-panel__link">
            {copy.audienceUrlLabel}
            <input
              id="audience-url"
              readOnly
              value={link}
              onFocus={(event) => event.currentTarget.select()}
            />
          </label>
          <div className="phone-panel__buttons">
            <CopyLinkButton
              key={link}
              labels={copy}
              disabled={!isVerified}
              onCopy={() => runPhoneAction(() => bridge.copyAudienceUrl(link), "copy_url")}
            />
            <button
              type="button"
              id="show-audience-qr"
              className="lnq-operator-button"
              disabled={!isVerified}
              onClick={toggleQr}
            >
              {isQrShown ? copy.hideAudienceQr : copy.showAudienceQr}
            </button>
          </div>
          {isQrShown && isVerified && <AudienceQrCode link={link} copy={copy} />}
        </>
      ) : (
        <button
          type="button"
          className="lnq-operator-button"
          disabled={!show || cloudStatus !== "connected"}
          title={cloudStatus === "connected" ? undefined : copy.phoneOffline}
          onClick={() =>
            show && void runPhoneAction(() => bridge.openCloudDeployment(show.projectId), "open_links")
          }
        >
          {copy.openAudienceLinks}
        </button>
      )}
    </>
  );
}

/** Resolves to true if the cloud has answered. The next snapshot contains the answer. */
async function refreshLink(bridge: AudienceLinkBridge): Promise<boolean> {
  // A rejected call is turned into null and then false, so callers that discard the promise with
  // `void` leave no unhandled rejection.
  const result = await bridge.refreshAudienceUrl().catch(() => null);
  return result?.ok ?? false;
}

type CopyLinkButtonProps = {
  readonly labels: { readonly copyAudienceUrl: string; readonly audienceUrlCopied: string };
  readonly disabled: boolean;
  /** Resolves to true if the link is on the clipboard. */
  readonly onCopy: () => Promise<boolean>;
};

/**
 * The parent uses the link as this component's key. A different link therefore mounts a new
 * button, and the "copied" label can't carry over to a link that was never copied.
 */
function CopyLinkButton({ labels, disabled, onCopy }: CopyLinkButtonProps) {
  const [isCopied, setIsCopied] = useState(false);
  const copy = async () => {
    // Reset before the request, so that a second press which fails doesn't leave the success label
    // of the first one standing.
    setIsCopied(false);
    setIsCopied(await onCopy());
  };
  return (
    <button
      type="button"
      id="copy-audience-url"
      className="lnq-operator-button lnq-operator-button--primary"
      disabled={disabled}
      onClick={copy}
    >
      {isCopied ? labels.audienceUrlCopied : labels.copyAudienceUrl}
    </button>
  );
}
