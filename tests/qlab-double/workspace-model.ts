import { randomUUID } from "node:crypto";
import { noSuchObject, ScriptError } from "./script-error";

// A simulated QLab. Where sources disagree about QLab's behaviour, it has the worse one.

export type ModelColor = {
  readonly red: number;
  readonly green: number;
  readonly blue: number;
  readonly alpha: number;
};

/** Characters with the same style. */
export type ModelFormat = {
  readonly fontname: string;
  readonly fontfamily: string;
  readonly fontstyle: string;
  readonly fontsize: number;
  readonly rgbacolor: ModelColor;
};

/** Properties by their terms in QLab's dictionary, in lower case. */
export type CueValues = Record<string, unknown>;

export class ModelCue {
  readonly cues: ModelCue[] = [];
  readonly values: CueValues;
  /** Whether the window shows what is inside of a Group. QLab may put new cues into a selected one then. */
  isOpen = true;

  constructor(
    readonly id: string,
    readonly type: string,
    public parent: ModelCue | null,
    values: CueValues = {},
  ) {
    this.values = {
      "q number": "",
      "q name": "",
      notes: "",
      "pre wait": 0,
      "post wait": 0,
      duration: 0,
      "continue mode": "do_not_continue",
      "fade and stop others": 0,
      "fade and stop others time": 0,
      ...(type === "Text" ? newText() : {}),
      ...(type === "Group" ? { mode: "start_first_and_enter" } : {}),
      ...(type === "Script" ? { "script source": "" } : {}),
      ...values,
    };
  }

  /** The cue list that contains the cue, directly or nested. */
  get list(): ModelCue {
    return this.parent?.list ?? this;
  }

  /** Returns the cue and all nested cues in QLab's order. */
  all(found: ModelCue[] = []): readonly ModelCue[] {
    found.push(this);
    for (const cue of this.cues) cue.all(found);
    return found;
  }
}

/** Style of text in a Text cue that was empty. */
const DEFAULT_FORMAT: ModelFormat = {
  fontname: "Helvetica",
  fontfamily: "Helvetica",
  fontstyle: "Regular",
  fontsize: 48,
  rgbacolor: { red: 1, green: 1, blue: 1, alpha: 1 },
};

function newText(): CueValues {
  return {
    text: "",
    "text format": [DEFAULT_FORMAT],
    "text alignment": "center",
    "fixed width": 0,
    "stage name": "",
    "stage id": "",
    layer: 1000,
    opacity: 1,
    "translation x": 0,
    "translation y": 0,
    "fill stage": true,
  };
}

export class ModelWorkspace {
  readonly lists: ModelCue[] = [];
  #selected: readonly ModelCue[] = [];
  currentList: ModelCue;
  activeCues: ModelCue[] = [];
  isEditMode = true;
  isShowMode = false;
  path: string | null = null;
  isModified = true;
  /** Values of new cues, which the designer has changed from QLab's defaults. */
  cueTemplate: CueValues = {
    "pre wait": 1.5,
    notes: "From the template",
    "fade and stop others time": 2,
  };
  /** Further values of new cues, by their type. */
  newContents: Readonly<Record<string, CueValues>> = {};
  /** In the order of the settings. Scripts number them from 1. */
  stages: readonly { readonly name: string; readonly id: string }[] = [
    { name: "Surtitles", id: "8B7F5B0C-0A1E-4C7A-9A1D-52C4A1B0D001" },
    { name: "Balcony", id: "8B7F5B0C-0A1E-4C7A-9A1D-52C4A1B0D002" },
  ];

  constructor(
    readonly name: string,
    readonly id: string = randomUUID().toUpperCase(),
  ) {
    this.currentList = this.addList("Main Cue List");
  }

  get selected(): readonly ModelCue[] {
    // Some may have been deleted since.
    return this.#selected.filter((cue) => this.findCue(cue.id) === cue);
  }

  set selected(cues: readonly ModelCue[]) {
    this.#selected = cues;
  }

  addList(name: string, type: "Cue List" | "Cart" = "Cue List"): ModelCue {
    const list = new ModelCue(randomUUID().toUpperCase(), type, null, { "q name": name });
    this.lists.push(list);
    return list;
  }

  /** Adds a cue as if the designer had created it by hand. */
  addCue(parent: ModelCue, type: string, values: CueValues = {}): ModelCue {
    const cue = new ModelCue(randomUUID().toUpperCase(), type, parent, values);
    parent.cues.push(cue);
    return cue;
  }

  /** Returns all cues, including nested ones and the lists themselves. */
  allCues(): readonly ModelCue[] {
    const found: ModelCue[] = [];
    for (const list of this.lists) list.all(found);
    return found;
  }

  /** Adds a cue and selects it, as if the designer had pasted it. */
  pasteCue(type: string, values: CueValues = {}): ModelCue {
    return this.#insert(type, values);
  }

  /** Adds a cue below the selected one, or inside it if that is an open Group, and selects it. */
  #insert(type: string, values: CueValues): ModelCue {
    const above = this.selected.at(-1);
    const isInside = above?.type === "Group" && above.isOpen;
    const parent = isInside ? above : (above?.parent ?? this.currentList);
    const position = isInside ? 0 : above ? parent.cues.indexOf(above) + 1 : parent.cues.length;
    const cue = new ModelCue(randomUUID().toUpperCase(), type, parent, values);
    parent.cues.splice(position, 0, cue);
    this.selected = [cue];
    return cue;
  }

  findCue(id: string): ModelCue | undefined {
    const wanted = id.toUpperCase();
    return this.allCues().find((cue) => cue.id === wanted);
  }

  /** Creates a cue. A new Group encloses the selected cues if there are at least two. */
  make(type: string): void {
    const { selected } = this;
    const values = { ...this.cueTemplate, ...this.newContents[type], "q number": this.#freeNumber() };
    const cue = this.#insert(type, values);
    if (type === "Group" && selected.length > 1) for (const taken of selected) this.move(taken, cue, null);
  }

  #freeNumber(): string {
    const taken = new Set(this.allCues().map((cue) => cue.values["q number"]));
    let number = 1;
    while (taken.has(String(number))) number += 1;
    return String(number);
  }

  delete(cue: ModelCue): void {
    const siblings = cue.parent?.cues ?? this.lists;
    siblings.splice(siblings.indexOf(cue), 1);
  }

  move(cue: ModelCue, parent: ModelCue, before: ModelCue | null): void {
    if (cue.all().includes(parent)) throw new ScriptError("A cue can’t be moved into itself.", -10000);
    if (parent.type !== "Group" && parent.type !== "Cue List")
      throw noSuchObject("end of a cue without cues");
    const siblings = cue.parent?.cues ?? [];
    siblings.splice(siblings.indexOf(cue), 1);
    const position = before === null ? parent.cues.length : parent.cues.indexOf(before);
    parent.cues.splice(position, 0, cue);
    cue.parent = parent;
  }

  /** Sets a property. Like QLab, silently ignores invalid values. */
  setCueValue(cue: ModelCue, name: string, value: unknown): void {
    const { values } = cue;
    const current = values[name];
    switch (name) {
      case "q number": {
        const isTaken = this.allCues().some((other) => other !== cue && other.values[name] === value);
        if (value === "" || !isTaken) values[name] = value;
        return;
      }
      case "duration":
        if (cue.type !== "Text") throw new ScriptError("Can’t set duration.", -10006);
        break;
      case "stage name":
      case "stage number":
      case "stage id":
        this.#setStage(values, name, value);
        return;
      case "layer":
        values[name] = Math.min(1000, Math.max(0, Number(value)));
        return;
      case "text format": {
        // An empty text has no characters that could have a style.
        if (values.text === "") return;
        const [style] = values["text format"] as ModelFormat[];
        if (typeof value !== "object" || value === null || Array.isArray(value)) break;
        values["text format"] = [{ ...style, ...value }];
        return;
      }
      case "text": {
        const [style] = values["text format"] as ModelFormat[];
        values["text format"] = [current === "" || !style ? DEFAULT_FORMAT : style];
        break;
      }
    }
    if (current !== undefined && typeof value !== typeof current) {
      throw new ScriptError(`Can’t make ${JSON.stringify(value)} into type ${typeof current}.`, -1700);
    }
    values[name] = value;
  }

  #setStage(values: CueValues, name: string, value: unknown): void {
    const isNone = value === "" || value === "none" || value === 0;
    const stage = this.stages.find(
      (known, index) =>
        value === { "stage name": known.name, "stage id": known.id }[name] || value === index + 1,
    );
    if (!isNone && !stage) return;
    values["stage name"] = stage?.name ?? "";
    values["stage id"] = stage?.id ?? "none";
  }
}

const JAPANESE = /([\u3000-\u9fff\uff00-\uffef]+)/;

/** The styles in which a text is shown. For characters that the chosen font lacks, QLab substitutes another one. */
export function shownFormat(values: CueValues): readonly ModelFormat[] {
  const formats = values["text format"] as readonly ModelFormat[];
  const [style, ...others] = formats;
  if (!style || others.length > 0) return formats;
  const substitute = { ...style, fontname: "HiraginoSans-W3", fontfamily: "Hiragino Sans" };
  const parts = String(values.text).split(JAPANESE).filter(Boolean);
  return parts.map((part) => (JAPANESE.test(part) ? substitute : style));
}

/** Duration of a cue. A timeline Group lasts as long as its longest child. */
export function durationOf(cue: ModelCue): number {
  if (cue.type !== "Group") return cue.values.duration as number;
  return Math.max(0, ...cue.cues.map((child) => (child.values["pre wait"] as number) + durationOf(child)));
}

export class QlabModel {
  readonly workspaces: ModelWorkspace[] = [];
  isRunning = true;
  /** Whether the program may control QLab. */
  consent: "granted" | "refused" | "not asked" = "granted";
  /** Whether this version of QLab can return all properties of a cue at once, except the text of a Text cue. */
  hasProperties = true;
  /** Whether this version of QLab supports `whose` conditions. */
  hasFilters = true;
  /** Number of Apple Events so far. Each takes milliseconds in reality. */
  eventCount = 0;
  /** Called before each Apple Event. Tests use it to change the workspace while a script runs. */
  onEvent: (event: string) => void = () => undefined;
  /** Called after each new cue. Tests use it to simulate a time-out although QLab has created the cue. */
  onMade: () => void = () => undefined;

  openWorkspace(name = "Hamlet"): ModelWorkspace {
    const workspace = new ModelWorkspace(name);
    this.workspaces.push(workspace);
    return workspace;
  }
}
