import type { ServerResponse } from "node:http";
import { type AudienceState, afterCommand, BEFORE_THE_SHOW } from "./audience-state";
import type { Command } from "./commands";
import { Refusal } from "./endpoint";
import type { LeaseClaims, OperatorLeases, ProvenLease } from "./operator-leases";
import { Phone } from "./phone";
import type { PublishedShow } from "./published-show";

const STREAM_LIFETIME_MS = 60 * 60_000;
const PING_MS = 20_000;

type ControlEvent = Readonly<Record<string, unknown>> & { readonly type: string };

/** State of one show at one control target, and the phones and stations that listen to it. */
export class ShowChannel {
  #state = BEFORE_THE_SHOW;
  /** Station whose commands are accepted. It has activated its lease at this target. */
  #operator: ProvenLease | null = null;
  /** Identifies the last command from any station. */
  #lastCommand = {};
  /** Number of the last command from the current station. */
  #lastSequence = 0;
  /** Newest content revision that any operator has used. */
  #usedRevision = 0;
  /** Whether the target was restarted and no station has received its new state yet. */
  #isRestarted = false;
  #contentRevision: number;
  readonly #accepted: Command[] = [];
  readonly #streams = new Set<ServerResponse>();
  readonly #openPhones = new Set<Phone>();
  #intermissionEnd: NodeJS.Timeout | undefined;

  /** Whether this target has cancelled the staged correction, while others may still have it. */
  hasCancelledEdit = false;

  /** All phones that ever followed the show here, with the texts that they showed. */
  readonly phones: Phone[] = [];

  constructor(
    readonly show: PublishedShow,
    private readonly leases: OperatorLeases,
    private readonly now: () => number,
  ) {
    this.#contentRevision = show.contentRevision;
  }

  get state(): AudienceState {
    return this.#state;
  }

  get operator(): LeaseClaims | null {
    return this.#operator && this.#operator.expiresAtMs > this.now() ? this.#operator : null;
  }

  /** Revision of the script on the phones. */
  get contentRevision(): number {
    return this.#contentRevision;
  }

  /** Whether the phones show an older script than the one in the packages. */
  get isBehind(): boolean {
    return this.#contentRevision < this.show.contentRevision;
  }

  /** Commands that were carried out, in order. */
  get commands(): readonly Command[] {
    return this.#accepted;
  }

  get openStreams(): number {
    return this.#streams.size;
  }

  activate(claims: ProvenLease): void {
    if (this.#operator?.leaseId !== claims.leaseId) this.#lastSequence = 0;
    this.#operator = claims;
  }

  release({ leaseId }: LeaseClaims): boolean {
    if (this.#operator?.leaseId !== leaseId) return false;
    this.#operator = null;
    return true;
  }

  requireOperator(credential: string): LeaseClaims {
    const claims = this.leases.require(credential, this.show.scope);
    if (this.operator?.leaseId !== claims.leaseId) throw new Refusal(401, "This lease is not active here.");
    return claims;
  }

  carryOut(command: Command, claims: LeaseClaims): void {
    if (command.publisherId !== `projector-${claims.leaseId}`) {
      throw new Refusal(400, "The publisher is not the holder of the lease.");
    }
    if (command.publishSequence <= this.#lastSequence) {
      throw new Refusal(409, "A later command came first.", { code: "operator_command_superseded" });
    }
    if (command.type === "move_to_sequence" && !this.#state.isLive) {
      throw new Refusal(409, "The show is not live.", { code: "show_not_live" });
    }
    const hidesCaptions =
      (command.type === "viewer_blackout" && command.payload.active) ||
      (command.type === "show_live" && !command.payload.active);
    // A restart also clears the blackout. The remaining commands of an interrupted resync would light up phones that
    // must stay dark.
    if (this.#isRestarted && !hidesCaptions) {
      throw new Refusal(409, "The target was started anew.", { code: "operator_state_changed" });
    }
    if (command.type === "show_intermission" && command.payload.active) {
      const { until } = command.payload;
      if (until === null || until <= this.now()) throw new Refusal(400, "The intermission is over already.");
    }
    if ("index" in command && command.index !== undefined) this.#requireKnownCue(command, claims);
    else if ("contentRevision" in command) {
      throw new Refusal(400, "A command without a cue has no content revision.");
    }
    this.#state = afterCommand(this.#state, command);
    this.#accepted.push(command);
    const { publisherId, publishSequence } = command;
    const { leaseId: operatorLeaseId, generation: operatorLeaseGeneration } = claims;
    this.#lastSequence = publishSequence;
    this.#lastCommand = { publisherId, publishSequence, operatorLeaseId, operatorLeaseGeneration };
    this.announce({ ...command, ...this.#lastCommand });
    this.#refreshPhones();
  }

  /** Sends an event to all listening stations. */
  announce(event: ControlEvent): void {
    for (const stream of this.#streams) stream.write(frameOf(event));
  }

  /** Sends the regular ping, which contains the number of phones. */
  ping(): void {
    this.announce({ type: "ping", state: this.#audience() });
  }

  /** Sends a station the current state, and then all further events. */
  follow(stream: ServerResponse, knownRevision: number | null): void {
    const { index, lineId, isLive, broadcastId, isBlackedOut, intermissionUntil } = this.#state;
    const write = (event: ControlEvent) => stream.write(frameOf(event));
    write({ type: "hello", streamLifetimeMs: STREAM_LIFETIME_MS });
    write({
      type: "snapshot",
      index,
      lineId,
      payload: {
        blackout: isBlackedOut,
        intermissionUntil,
        operatorSettings: { qlabControlEnabled: true },
      },
      state: this.#audience(),
      ...this.#lastCommand,
    });
    write({
      type: "show_live",
      index,
      lineId,
      payload: { active: isLive, ...(broadcastId && { broadcastId }) },
      ...this.#lastCommand,
    });
    this.#isRestarted = false;
    if (knownRevision !== null && knownRevision < this.#contentRevision) write(this.#correctionEvent());
    this.#streams.add(stream);
    const ping = setInterval(() => write({ type: "ping", state: this.#audience() }), PING_MS).unref();
    const end = setTimeout(() => stream.end(), STREAM_LIFETIME_MS).unref();
    stream.on("close", () => {
      clearInterval(ping);
      clearTimeout(end);
      this.#streams.delete(stream);
    });
  }

  /** Closes all connections, as if a cable had been unplugged. */
  dropStreams(): void {
    for (const stream of this.#streams) stream.destroy();
  }

  /** Clears the state of the performance but keeps the lease, as a restarted target does. */
  forget(): void {
    this.#state = BEFORE_THE_SHOW;
    this.#isRestarted = true;
    this.#lastCommand = {};
    this.dropStreams();
    this.#refreshPhones();
  }

  /** Switches the phones to the corrected script. */
  goOverTo(contentRevision: number): void {
    this.#contentRevision = contentRevision;
    this.announce(this.#correctionEvent());
    this.#refreshPhones();
  }

  openPhone(language: string, onText: (text: string) => void = () => {}): Phone {
    const phone = new Phone(language, onText);
    this.phones.push(phone);
    this.#openPhones.add(phone);
    this.#refreshPhones();
    this.ping();
    return phone;
  }

  closePhone(phone: Phone): void {
    this.#openPhones.delete(phone);
    this.ping();
  }

  #requireKnownCue(
    { index = 0, lineId = null, contentRevision }: Extract<Command, { readonly index?: number | undefined }>,
    { binding }: LeaseClaims,
  ): void {
    if ((contentRevision === undefined) !== (binding === null)) {
      throw new Refusal(400, "The command does not fit the control protocol of its lease.");
    }
    const revision = contentRevision ?? this.#contentRevision;
    // The station may still use an older script, but the phones never go back to it.
    if (revision > this.#contentRevision || revision < this.#usedRevision) {
      throw new Refusal(409, "These are not the texts on the phones.", {
        code: "content_revision_conflict",
        contentRevision: this.#contentRevision,
      });
    }
    const line = this.show.contentOf(revision).lines[index];
    if (!line || (lineId !== null && lineId !== line.lineId)) {
      throw new Refusal(400, `Cue ${index} is not the line "${lineId}".`);
    }
    this.#usedRevision = revision;
  }

  #correctionEvent(): ControlEvent {
    const { jobId } = this.show.newest.source;
    const contentRevision = this.#contentRevision;
    const updatedAt = new Date(this.now()).toISOString();
    return {
      type: "runtime_subtitles_updated",
      payload: { jobId, updatedAt, contentRevision, version: contentRevision },
    };
  }

  #audience() {
    const viewer = this.#openPhones.size;
    return { total: viewer + this.#streams.size, roles: { viewer, doz: this.#streams.size, unknown: 0 } };
  }

  #refreshPhones(): void {
    const now = this.now();
    const content = this.show.contentOf(this.#contentRevision);
    // Lines may have been added or removed since the operator's last move.
    const found = content.lines.findIndex(({ lineId }) => lineId === this.#state.lineId);
    const state = found === -1 ? this.#state : { ...this.#state, index: found };
    for (const phone of this.#openPhones) phone.show(state, content, now);
    clearTimeout(this.#intermissionEnd);
    const remainingMs = (this.#state.intermissionUntil ?? 0) - now;
    if (remainingMs > 0) {
      this.#intermissionEnd = setTimeout(() => this.#refreshPhones(), remainingMs).unref();
    }
  }
}

function frameOf(event: ControlEvent): string {
  return `data: ${JSON.stringify(event)}\n\n`;
}
