import type { DodazezevDiagnosticReport } from "@lanternquill/projection-core/support/diagnostics-report";
import * as z from "zod";
import { DodazezevActionResultSchema } from "../action-result";
import type { DeepReadonly } from "../deep-readonly";

type LogArea = DodazezevDiagnosticReport["area"];

/** A request from a page to the main process. Both the page's bridge and the handler validate with these schemas. */
export interface WindowRequest<Argument extends z.ZodType = z.ZodType, Reply extends z.ZodType = z.ZodType> {
  /** Identifies the request in messages and in the diagnostics log. */
  readonly name: string;
  /** Category of its failures in the diagnostics log. */
  readonly area: LogArea;
  readonly argument: Argument;
  readonly reply: Reply;
}

/** A group of requests, from which the page's bridge and the main process's handlers are created. */
export type RequestTable = Readonly<Record<string, WindowRequest>>;

/** A request with a method of its own in the bridge. */
export interface BridgeRequest<
  Arguments extends readonly unknown[],
  Argument extends z.ZodType = z.ZodType,
  Reply extends z.ZodType = z.ZodType,
> extends WindowRequest<Argument, Reply> {
  /** Creates the request's record from the method's arguments. */
  readonly record: (...args: Arguments) => DeepReadonly<z.input<Argument>>;
}

/** Types of the bridge's methods for a table of requests. */
export type BridgeMethods<Requests> = {
  readonly [Name in keyof Requests as Requests[Name] extends { readonly record: unknown }
    ? Name
    : never]: Requests[Name] extends {
    readonly record: (...args: infer Arguments) => unknown;
    readonly reply: infer Reply extends z.ZodType;
  }
    ? (...args: Arguments) => Promise<DeepReadonly<z.output<Reply>>>
    : never;
};

type ActionReply = typeof DodazezevActionResultSchema;

/** The page waits for the reply but ignores its value. */
export const NoReplySchema = z.unknown().transform(() => undefined);

const withoutArgument = { argument: z.undefined(), record: () => undefined } as const;

/** An action without arguments. */
export function command(name: string, area: LogArea): BridgeRequest<[], z.ZodUndefined, ActionReply> {
  return { name, area, reply: DodazezevActionResultSchema, ...withoutArgument };
}

/** An action with arguments. */
export function commandWith<Argument extends z.ZodType, Arguments extends readonly unknown[]>(
  name: string,
  area: LogArea,
  argument: Argument,
  record: (...args: Arguments) => DeepReadonly<z.input<Argument>>,
): BridgeRequest<Arguments, Argument, ActionReply> {
  return { name, area, argument, reply: DodazezevActionResultSchema, record };
}

export function question<Reply extends z.ZodType>(
  name: string,
  area: LogArea,
  reply: Reply,
): BridgeRequest<[], z.ZodUndefined, Reply> {
  return { name, area, reply, ...withoutArgument };
}

export function questionWith<
  Argument extends z.ZodType,
  Reply extends z.ZodType,
  Arguments extends readonly unknown[],
>(
  name: string,
  area: LogArea,
  { argument, reply }: { readonly argument: Argument; readonly reply: Reply },
  record: (...args: Arguments) => DeepReadonly<z.input<Argument>>,
): BridgeRequest<Arguments, Argument, Reply> {
  return { name, area, argument, reply, record };
}

/** A query whose method takes the complete record. */
export function questionAbout<Argument extends z.ZodType, Reply extends z.ZodType>(
  name: string,
  area: LogArea,
  schemas: { readonly argument: Argument; readonly reply: Reply },
): BridgeRequest<[record: DeepReadonly<z.input<Argument>>], Argument, Reply> {
  return questionWith(name, area, schemas, (record: DeepReadonly<z.input<Argument>>) => record);
}

/** An unrequested message from the main process to a page. */
export interface WindowPush<Payload extends z.ZodType = z.ZodType> {
  readonly name: string;
  readonly payload: Payload;
}
