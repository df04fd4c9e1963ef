import type { DodazezevDiagnosticReport } from "@lanternquill/projection-core/support/diagnostics-report";
import * as z from "zod";
import { DodazezevActionResultSchema } from "../action-result";
import type { DeepReadonly } from "../deep-readonly";

type LogArea = DodazezevDiagnosticReport["area"];

/** One request of a page to the main process. The page's bridge and the handler both keep to this record. */
export interface WindowRequest<Argument extends z.ZodType = z.ZodType, Reply extends z.ZodType = z.ZodType> {
  /** Under this name it travels, and the diagnostics log keeps it. */
  readonly name: string;
  /** In which area the diagnostics log sorts its failures. */
  readonly area: LogArea;
  readonly argument: Argument;
  readonly reply: Reply;
}

/** The requests that belong together. The page's bridge and the main process's handlers are made from it. */
export type RequestTable = Readonly<Record<string, WindowRequest>>;

/** A request that one method of the bridge sends. */
export interface BridgeRequest<
  Arguments extends readonly unknown[],
  Argument extends z.ZodType = z.ZodType,
  Reply extends z.ZodType = z.ZodType,
> extends WindowRequest<Argument, Reply> {
  /** Makes the request's record of the method's arguments. */
  readonly record: (...args: Arguments) => DeepReadonly<z.input<Argument>>;
}

/** The bridge's methods for a table of requests: what goes in, and what comes back checked. */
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

/** The page waits until the main process has answered, and reads nothing of the answer. */
export const NoReplySchema = z.unknown().transform(() => undefined);

const withoutArgument = { argument: z.undefined(), record: () => undefined } as const;

/** Asks the main process to do something without saying more. */
export function command(name: string, area: LogArea): BridgeRequest<[], z.ZodUndefined, ActionReply> {
  return { name, area, reply: DodazezevActionResultSchema, ...withoutArgument };
}

/** Asks the main process to do something with a record. */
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

/** A question with a record that the page has whole. */
export function questionAbout<Argument extends z.ZodType, Reply extends z.ZodType>(
  name: string,
  area: LogArea,
  schemas: { readonly argument: Argument; readonly reply: Reply },
): BridgeRequest<[record: DeepReadonly<z.input<Argument>>], Argument, Reply> {
  return questionWith(name, area, schemas, (record: DeepReadonly<z.input<Argument>>) => record);
}

/** What the main process tells a page without being asked. */
export interface WindowPush<Payload extends z.ZodType = z.ZodType> {
  readonly name: string;
  readonly payload: Payload;
}
