export type ProjectionPayloadLine = {
  readonly id: string;
  readonly role: string | null;
  readonly type: string | null;
  /** Text by language tag, in the order in which the script stores them. */
  readonly translations: Readonly<Record<string, string>>;
};

/** Labels of the roles, by role and language tag. */
export type ProjectionCharacterMap = Readonly<Record<string, Readonly<Record<string, string>>>>;

/** The script of one show. A line's position in the list is its cue index. */
export type ProjectionPayload = {
  readonly masterLanguage: string;
  readonly lines: readonly ProjectionPayloadLine[];
  readonly characterMap?: ProjectionCharacterMap | undefined;
};

export type SimulationPayload = {
  readonly script: {
    readonly masterLang: string;
    readonly includeLanguages?: readonly string[] | undefined;
    readonly lines: readonly SimulationPayloadLine[];
    readonly characterMap?: ProjectionCharacterMap | undefined;
  };
  readonly flaggedLineIds?: readonly string[] | undefined;
};

export type SimulationPayloadLine = {
  readonly id: string;
  readonly seq?: number | undefined;
  readonly role?: string | null | undefined;
  readonly type?: string | null | undefined;
  readonly translations?: Readonly<Record<string, string>> | null | undefined;
};

export function projectionPayloadFromSimulationPayload({ script }: SimulationPayload): ProjectionPayload {
  return {
    masterLanguage: script.masterLang,
    lines: script.lines.map((line) => ({
      id: line.id,
      role: line.role ?? null,
      type: line.type ?? null,
      translations: line.translations ?? {},
    })),
    ...(script.characterMap ? { characterMap: script.characterMap } : {}),
  };
}
