import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type * as z from "zod";
import { actionResult, type DodazezevActionResultSchema } from "../../common/contract/action-result";
import type { DeepReadonly } from "../../common/contract/deep-readonly";
import type { WindowRequest } from "../../common/contract/requests/window-request";
import type { Channel, RequestSender } from "../../shell/contract";
import type { DodazezevWindowManager } from "../windows/window-manager";

/** What a handler gives back: anything where the page reads nothing. Defaults are filled in on its side. */
type Answered<Reply extends z.ZodType> =
  unknown extends z.input<Reply> ? unknown : DeepReadonly<z.input<Reply>>;
type ActionReply = typeof DodazezevActionResultSchema;

interface Refusals<Reply extends z.ZodType> {
  /** The answer to a page that may not ask, or to a record that breaks its schema. It may also throw. */
  readonly refuse: (reason: "sender" | "record") => Answered<Reply>;
  /** Asked before the record is read. Anything but null is the answer. */
  readonly hold?: () => Answered<Reply> | null;
}

type Handler<Caller, Argument extends z.ZodType, Reply extends z.ZodType> = (
  record: DeepReadonly<z.output<Argument>>,
  caller: Caller,
) => Answered<Reply> | Promise<Answered<Reply>>;

/**
 * Registers the one handler of a request. It runs only for a page that may ask, and only with a record that
 * keeps to the request's schema. A request that names no refusals answers "invalid_request".
 */
export interface Answer<Caller> {
  <Argument extends z.ZodType>(
    request: WindowRequest<Argument, ActionReply>,
    handler: Handler<Caller, Argument, ActionReply>,
    refusals?: Partial<Refusals<ActionReply>>,
  ): void;
  <Argument extends z.ZodType, Reply extends z.ZodType>(
    request: WindowRequest<Argument, Reply>,
    handler: Handler<Caller, Argument, Reply>,
    refusals: Refusals<Reply>,
  ): void;
}

export type AnswerController = Answer<RequestSender>;

/** A request of a projection window is about the window's own output. */
export type AnswerProjection = Answer<{
  readonly sender: RequestSender;
  readonly outputId: ProjectionOutputId;
}>;

export interface WindowAnswers {
  readonly answer: AnswerController;
  readonly answerProjection: AnswerProjection;
}

export function createWindowAnswers(
  channel: Pick<Channel, "handle">,
  windows: Pick<DodazezevWindowManager, "isTrustedSender" | "getProjectionOutputId">,
): WindowAnswers {
  return {
    answer: createAnswer(channel, (sender) =>
      windows.isTrustedSender(sender, "controller") ? sender : null,
    ),
    answerProjection: createAnswer(channel, (sender) => {
      const outputId = windows.getProjectionOutputId(sender);
      return outputId && { sender, outputId };
    }),
  };
}

function createAnswer<Caller>(
  channel: Pick<Channel, "handle">,
  /** Null for a page that may not ask. */
  identify: (sender: RequestSender) => Caller | null,
): Answer<Caller> {
  return (
    { name, argument }: WindowRequest,
    handler: (record: never, caller: Caller) => unknown,
    { refuse = () => actionResult(false, "invalid_request"), hold }: Partial<Refusals<z.ZodType>> = {},
  ) =>
    channel.handle(name, (sender, sent) => {
      const caller = identify(sender);
      if (caller === null) return refuse("sender");
      const held = hold?.() ?? null;
      if (held !== null) return held;
      const record = argument.safeParse(sent);
      return record.success ? handler(record.data as never, caller) : refuse("record");
    });
}
