/*
 * Takes a correction from proposal to the phones in two steps, each requested with the credential
 * of an operator's lease. Staging adds the corrected script to the show as its newest revision,
 * which new packages contain at once, and activation then moves the phones of a control target to
 * it. The stage is kept in the show's edit and shared by its targets, while each channel has its
 * own revision and cancellation mark. Activation has no effect before staging, because an edit
 * becomes activated only from the staged stage.
 */
import * as z from "zod";
import { type Endpoint, json, Refusal, type ServiceRequest } from "./endpoint";
import type { OperatorLeases } from "./operator-leases";
import type { PublishedShow } from "./published-show";
import type { ShowChannel } from "./show-channel";

const CheckSchema = z.strictObject({ credential: z.string() });
const StagingSchema = z.strictObject({
  pendingId: z.uuid(),
  regionalActivation: z.literal(true),
  credential: z.string(),
});
const ActivationSchema = z.strictObject({
  action: z.enum(["read", "activate", "cancel"]),
  pendingId: z.uuid(),
  attemptId: z.uuid(),
  credential: z.string(),
});
const ScopeSchema = z.strictObject({ scope: z.string() });

interface SubtitleServices {
  readonly leases: OperatorLeases;
  /** The show's channels at all control targets. */
  readonly channelsOf: (show: PublishedShow) => readonly ShowChannel[];
}

/** Endpoints for corrections that wait for the operator's approval. */
export function subtitleApprovalEndpoints(
  shows: readonly PublishedShow[],
  { leases, channelsOf }: SubtitleServices,
): readonly Endpoint[] {
  const path = "/runtime/shows/{tenantId}/{jobId}/live-subtitles/pending";
  const showOf = ({ parameters, headers }: ServiceRequest, credential: string): PublishedShow => {
    if (headers.cookie || headers.authorization) throw new Refusal(400, "The credential alone is asked for.");
    const scope = `${parameters.tenantId}:${parameters.jobId}`;
    const { binding } = leases.require(credential, scope);
    const show = shows.find((candidate) => candidate.scope === scope);
    // A lease for version 1 of the control protocol has a null binding, so it is refused here
    // although its credential is valid.
    if (!show || !binding) throw new Refusal(403, "This lease may not approve corrections.");
    return show;
  };
  return [
    {
      name: "subtitle_check",
      method: "POST",
      path,
      answer(request) {
        const show = showOf(request, request.json(CheckSchema).credential);
        const { edit, deploymentGeneration, contentRevision } = show;
        const isIncomplete = channelsOf(show).some((channel) => channel.isBehind);
        // An activated edit stays open until the last channel has caught up. With three targets at
        // revision 1 and one of them switched to 2, the answer still contains the edit, with
        // applying true and revision 1, although the show is at 2.
        const isOpen = edit !== null && (edit.stage !== "activated" || isIncomplete);
        return json({
          pending: isOpen
            ? { id: edit.id, expectedVersion: edit.expectedVersion, applying: edit.stage !== "proposed" }
            : null,
          deploymentGeneration,
          contentRevision: isOpen ? edit.expectedVersion : contentRevision,
        });
      },
    },
    {
      name: "subtitle_staging",
      method: "POST",
      path: `${path}/apply`,
      answer(request) {
        const { pendingId, credential } = request.json(StagingSchema);
        const show = showOf(request, credential);
        if (show.edit?.id !== pendingId) throw new Refusal(409, "There is no such correction.");
        // Does nothing unless the edit is proposed, so a repeated request adds no second revision.
        show.stageEdit();
        // A mark left from an earlier cancellation would keep its target from activating the edit.
        for (const channel of channelsOf(show)) channel.hasCancelledEdit = false;
        return json({ status: "staged" });
      },
    },
  ];
}

/**
 * Endpoint of a control target that switches its phones to the approved correction. Until then they show the old
 * script.
 */
export function subtitleActivationEndpoint(
  channels: readonly ShowChannel[],
  { leases, channelsOf }: SubtitleServices,
): Endpoint {
  return {
    name: "subtitle_activation",
    method: "POST",
    path: "/control-channel/subtitles",
    answer(request) {
      const { scope } = request.query(ScopeSchema);
      const { action, pendingId, credential } = request.json(ActivationSchema);
      leases.require(credential, scope);
      const channel = channels.find(({ show }) => show.scope === scope);
      if (!channel) throw new Refusal(404, "There is no such show here.");
      const { show } = channel;
      const { areTargetsIndependent } = show;
      const isThisEdit = show.edit?.id === pendingId;
      if (isThisEdit && action === "cancel") {
        if (areTargetsIndependent && channel.isBehind) channel.hasCancelledEdit = true;
        // Independent targets cancel one by one. With three of them, the corrected revision is
        // removed only once the third has its mark as well.
        const areAgreed = channelsOf(show).every(({ hasCancelledEdit }) => hasCancelledEdit);
        if (areAgreed || !areTargetsIndependent) show.unstageEdit();
      }
      if (isThisEdit && action === "activate" && !channel.hasCancelledEdit) show.activateEdit();
      // Must come after the cancellation, which may have put the edit back to proposed. An
      // outdated id gives false and is answered with "retained", not with an error.
      const isStaged = isThisEdit && show.edit?.stage !== "proposed" && !channel.hasCancelledEdit;
      // Unless they are independent, no target can keep the old script once another one has switched to the new one.
      const mustFollow = action === "activate" || (action === "cancel" && !areTargetsIndependent);
      // Also reached by a cancellation that comes too late: once another target has activated
      // revision 2, unstaging does nothing, and this one goes from 1 to 2.
      if (isStaged && mustFollow && show.edit?.stage === "activated" && channel.isBehind) {
        channel.goOverTo(show.contentRevision);
      }
      const { deploymentGeneration, contentRevision } = show;
      return json({
        status: isStaged && !channel.isBehind ? "applied" : "retained",
        pendingId: isStaged ? pendingId : null,
        deploymentGeneration,
        contentRevision: channel.contentRevision,
        stagedRevision: isStaged ? contentRevision : null,
      });
    },
  };
}
