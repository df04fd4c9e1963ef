import type { DodazezevDiagnosticReport } from "@lanternquill/projection-core/support/diagnostics-report";
import type { ShowDescription } from "../sample-show/make-show-package";
import { SAMPLE_SHOW_PASSWORD } from "../sample-show/offline-verifier";
import { sampleShow } from "../sample-show/sample-show";
import type { SigningKey } from "../sample-show/signing-key";
import { Account } from "./account";
import { takeOver } from "./another-operator";
import { controlTargetEndpoints } from "./control-target";
import { diagnosticsEndpoint } from "./diagnostics";
import type { Endpoint } from "./endpoint";
import { type Fault, Faults } from "./faults";
import { leaseEndpoints } from "./lease-endpoints";
import { listen, type OpenAddress, type SeenRequest } from "./listen";
import { subtitleActivationEndpoint, subtitleApprovalEndpoints } from "./live-subtitles";
import { OperatorLeases } from "./operator-leases";
import { packageEndpoints } from "./packages";
import { phoneEndpoints } from "./phone-page";
import { PublishedShow, type TextCorrection } from "./published-show";
import { ShowChannel } from "./show-channel";
import { SignedTokens } from "./signed-tokens";
import { workspaceEndpoints } from "./workspace-pages";

export interface PracticeCloudOptions {
  /** Key for the show packages and the service's tokens. */
  readonly signingKey: SigningKey;
  readonly shows?: readonly ShowDescription[];
  /** Password of all shows. */
  readonly password?: string | null;
  /** Number of control targets, one to three. */
  readonly targetCount?: number;
  /** Behaves like an older version of the service, without admission ids and script revisions. */
  readonly isOld?: boolean;
  /** ms since 1970 */
  readonly now?: () => number;
  readonly onRequest?: (request: SeenRequest) => void;
  /** Uses free ports of this computer by default. */
  readonly open?: OpenAddress;
}

export interface PracticeCloud {
  /** Serves the web pages, the sign-in and the identity provider. */
  readonly webBaseUrl: string;
  readonly apiBaseUrl: string;
  /** Environment variables that connect a program to this service. */
  readonly environment: Readonly<Record<string, string>>;
  readonly account: Account;
  readonly shows: readonly PublishedShow[];
  readonly leases: OperatorLeases;
  /** Addresses of the control targets. */
  readonly targetUrls: readonly string[];
  /** State of each show, by control target. */
  readonly targets: readonly (readonly ShowChannel[])[];
  /** Simulates faults of single endpoints. */
  readonly faults: Faults;
  /** Simulates the failure of one control target and ends its event streams. The others keep working. */
  breakTarget(index: number, fault: Fault): void;
  mendTarget(index: number): void;
  /** All requests so far, in order. */
  readonly requests: readonly SeenRequest[];
  /** Failure reports that stations have uploaded. */
  readonly reports: readonly DodazezevDiagnosticReport[];
  /** Adds another show to the account's list. */
  addShow(description: ShowDescription): PublishedShow;
  /** Publishes a corrected script to the phones and informs the stations. */
  publish(show: PublishedShow, correction: TextCorrection): void;
  /** Lets another station take over the phones. */
  takeOver(show: PublishedShow): void;
  close(): Promise<void>;
}

const TARGET_ENDPOINTS = [
  "lease_activation",
  "lease_release",
  "command",
  "event_stream",
  "subtitle_activation",
] as const;

/** A small version of the cloud service. It is strict, and refuses everything that a client must not send. */
export async function startPracticeCloud({
  signingKey,
  shows: descriptions = [sampleShow()],
  password = SAMPLE_SHOW_PASSWORD,
  targetCount = 3,
  isOld = false,
  now = () => Date.now(),
  onRequest,
  open,
}: PracticeCloudOptions): Promise<PracticeCloud> {
  const tokens = new SignedTokens(signingKey.privateKey, now);
  const account = new Account(tokens, now);
  const leases = new OperatorLeases(tokens, now);
  const shows: PublishedShow[] = [];
  const targets = Array.from({ length: targetCount }, (): ShowChannel[] => []);
  const addShow = (description: ShowDescription): PublishedShow => {
    const show = new PublishedShow(description, password, signingKey);
    shows.push(show);
    for (const channels of targets) channels.push(new ShowChannel(show, leases, now));
    return show;
  };
  descriptions.forEach(addShow);
  const [firstTarget = [], ...otherTargets] = targets;
  const channelsOf = (show: PublishedShow) => targets.flat().filter((channel) => channel.show === show);
  const subtitleServices = { leases, channelsOf };
  const publish = (show: PublishedShow, correction: TextCorrection): void => {
    show.correct(correction);
    for (const channel of channelsOf(show)) channel.goOverTo(show.contentRevision);
  };

  const faults = new Faults();
  const targetFaults = targets.map(() => new Faults(faults));
  const requests: SeenRequest[] = [];
  const reports: DodazezevDiagnosticReport[] = [];
  const serve = (endpoints: readonly Endpoint[], ownFaults = faults) =>
    listen(endpoints, {
      faults: ownFaults,
      now,
      open,
      onRequest(request) {
        requests.push(request);
        onRequest?.(request);
      },
    });
  const controlEndpoints = (channels: readonly ShowChannel[]) => [
    ...controlTargetEndpoints({ channels, leases, tokens }),
    subtitleActivationEndpoint(channels, subtitleServices),
  ];
  // Each part has its own address, so that a client can't confuse them unnoticed.
  const web = await serve([
    ...account.webEndpoints,
    ...phoneEndpoints(targets),
    ...workspaceEndpoints({ shows, publish }),
  ]);
  const others = await Promise.all(
    otherTargets.map((channels, index) => serve(controlEndpoints(channels), targetFaults[index + 1])),
  );
  const targetsFrom = (apiOrigin: string) =>
    [apiOrigin, ...others.map(({ origin }) => origin)].map((origin) => `${origin}/control-channel`);
  const apiEndpoints = [
    ...account.apiEndpoints,
    ...packageEndpoints(shows, { account, now }),
    ...leaseEndpoints({
      shows,
      account,
      leases,
      channels: firstTarget,
      targetsFrom,
      isOld,
      now,
    }),
    ...controlEndpoints(firstTarget),
    ...subtitleApprovalEndpoints(shows, subtitleServices),
    diagnosticsEndpoint((received) => reports.push(...received)),
  ];
  const api = await serve(apiEndpoints, targetFaults[0]);

  return {
    webBaseUrl: web.origin,
    apiBaseUrl: api.origin,
    environment: { NEXT_PUBLIC_APP_URL: web.origin, NEXT_PUBLIC_API_URL: api.origin },
    account,
    shows,
    leases,
    targetUrls: targetsFrom(api.origin),
    targets,
    faults,
    requests,
    reports,
    addShow,
    publish,
    breakTarget(index, fault) {
      for (const endpoint of TARGET_ENDPOINTS) targetFaults[index]?.break(endpoint, fault);
      for (const channel of targets[index] ?? []) channel.dropStreams();
    },
    mendTarget: (index) => targetFaults[index]?.mendAll(),
    takeOver: (show) => takeOver(show, channelsOf(show), leases),
    async close() {
      await Promise.all([web, api, ...others].map((service) => service.close()));
    },
  };
}
