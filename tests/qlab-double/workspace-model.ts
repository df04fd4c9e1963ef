import { randomUUID } from "node:crypto";
import { noSuchObject, ScriptError } from "./script-error";

// A QLab that lives in memory. Where sources disagree on what QLab does, it takes the worse.

export type ModelColor = {
  readonly red: number;
  readonly green: number;
  readonly blue: number;
  readonly alpha: number;
};

/** A run of equal style. */
export type ModelFormat = {
  readonly fontname: string;
  readonly fontfamily: string;
  readonly fontstyle: string;
  readonly fontsize: number;
  readonly rgbacolor: ModelColor;
};

/** By the words of QLab's dictionary, in lower case. */
export type CueValues = Record<string, unknown>;

export class ModelCue {
  readonly cues: ModelCue[] = [];
  readonly values: CueValues;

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

  /** The cue list that holds it, however deep. */
  get list(): ModelCue {
    return this.parent?.list ?? this;
  }

  /** Itself and everything in it, in QLab's order. */
  all(found: ModelCue[] = []): readonly ModelCue[] {
    found.push(this);
    for (const cue of this.cues) cue.all(found);
    return found;
  }
}

function newText(): CueValues {
  const white = { red: 1, green: 1, blue: 1, alpha: 1 };
  const format = { fontname: "Helvetica", fontfamily: "Helvetica", fontstyle: "Regular", fontsize: 48 };
  return {
    text: "",
    "text format": [{ ...format, rgbacolor: white }],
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

/** What QLab gives a new cue, as the operator has set it up for this workspace. */
const CUE_TEMPLATE: CueValues = {
  "pre wait": 1.5,
  notes: "From the template",
  "fade and stop others time": 2,
};

export class ModelWorkspace {
  readonly lists: ModelCue[] = [];
  selected: ModelCue[] = [];
  currentList: ModelCue;
  activeCues: ModelCue[] = [];
  isEditMode = true;
  isShowMode = false;
  path: string | null = null;
  isModified = true;
  /** From 1, in the order of the settings. */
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

  addList(name: string): ModelCue {
    const list = new ModelCue(randomUUID().toUpperCase(), "Cue List", null, { "q name": name });
    this.lists.push(list);
    return list;
  }

  /** As the designer makes a cue by hand. */
  addCue(parent: ModelCue, type: string, values: CueValues = {}): ModelCue {
    const cue = new ModelCue(randomUUID().toUpperCase(), type, parent, values);
    parent.cues.push(cue);
    return cue;
  }

  /** Every cue, nested ones and the lists themselves included. */
  allCues(): readonly ModelCue[] {
    const found: ModelCue[] = [];
    for (const list of this.lists) list.all(found);
    return found;
  }

  findCue(id: string): ModelCue | undefined {
    const wanted = id.toUpperCase();
    return this.allCues().find((cue) => cue.id === wanted);
  }

  /**
   * A new cue stands below the selected one, or in it when that is a Group, and becomes the selection. A new Group
   * takes in the selected cues when there are two or more.
   */
  make(type: string): void {
    const anchor = this.selected.at(-1);
    const isInList = anchor !== undefined && anchor.list === this.currentList;
    let parent = this.currentList;
    let position = parent.cues.length;
    if (isInList && anchor.type === "Group") {
      parent = anchor;
      position = 0;
    } else if (isInList && anchor.parent) {
      parent = anchor.parent;
      position = parent.cues.indexOf(anchor) + 1;
    }
    const number = this.#freeNumber();
    const cue = new ModelCue(randomUUID().toUpperCase(), type, parent, {
      ...CUE_TEMPLATE,
      "q number": number,
    });
    parent.cues.splice(position, 0, cue);
    if (type === "Group" && this.selected.length > 1) {
      for (const taken of this.selected) this.move(taken, cue, null);
    }
    this.selected = [cue];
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
    this.selected = this.selected.filter((other) => this.allCues().includes(other));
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

  /** What QLab does not accept it leaves as it was, without a word. */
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
        // An empty text has no characters to which a style could belong.
        if (values.text === "") return;
        const [style] = values["text format"] as ModelFormat[];
        if (typeof value !== "object" || value === null || Array.isArray(value)) break;
        values["text format"] = [{ ...style, ...value }];
        return;
      }
      case "text": {
        const [style] = values["text format"] as ModelFormat[];
        if (style) values["text format"] = [style];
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

/** A timeline Group lasts as long as its longest child. */
export function durationOf(cue: ModelCue): number {
  if (cue.type !== "Group") return cue.values.duration as number;
  return Math.max(0, ...cue.cues.map((child) => (child.values["pre wait"] as number) + durationOf(child)));
}

export class QlabModel {
  readonly workspaces: ModelWorkspace[] = [];
  isRunning = true;
  /** What the system answers when the program asks for QLab. */
  consent: "granted" | "refused" | "not asked" = "granted";
  /** Whether QLab gives all values of a cue in one go; the text of a Text cue is not among them. */
  hasProperties = true;
  /** Whether QLab picks out cues by a condition. */
  hasFilters = true;
  /** Apple Events so far: each takes milliseconds. */
  eventCount = 0;
  /** Called before each Apple Event: here a test changes the workspace under the script's hands. */
  onEvent: (event: string) => void = () => undefined;
  /** Called after each new cue: here a test lets the event time out although QLab has made the cue. */
  onMade: () => void = () => undefined;

  openWorkspace(name = "Hamlet"): ModelWorkspace {
    const workspace = new ModelWorkspace(name);
    this.workspaces.push(workspace);
    return workspace;
  }
}
