/*
 * Translates between the values of the script interpreter and the model. Reads go through
 * `elements` and `property`, changes through the other methods, and `answer` turns cues in results
 * into references by position. Whatever a script passes as a cue goes through `#cue`, which
 * resolves such a reference at that moment and checks that the cue still exists. The rules for
 * numbers, stages and types of values stay in the model, while this class decides which terms
 * apply and raises the errors that a script sees.
 */
import { ScriptConstant, ScriptRecord, type ScriptValue } from "./applescript/values";
import { PROPERTY_TERMS, type PropertyTerm, RAW_TEXT } from "./dictionary";
import { noSuchObject, ScriptError } from "./script-error";
import { durationOf, ModelCue, ModelWorkspace, type QlabModel, shownFormat } from "./workspace-model";

class QlabApplication {}

/**
 * A reference to a cue by its position, as QLab returns it. After a move of the cue or of a Group around it, it refers to
 * another cue. Only references by id are stable.
 */
class PlacedCue {
  /**
   * `siblings` is a function so that the list is looked up on each use, not when the reference is
   * made.
   */
  constructor(
    readonly siblings: () => readonly ModelCue[],
    readonly index: number,
  ) {}
}

/** The simulated QLab's objects and properties as scripts see them. */
export class QlabObjects {
  readonly application = new QlabApplication();

  constructor(readonly model: QlabModel) {}

  /**
   * A null `id` asks for all elements, otherwise for the one with that id.
   */
  elements(owner: ScriptValue, name: string, id: ScriptValue): ScriptValue {
    if (owner instanceof QlabApplication && name === "workspaces") return [...this.model.workspaces];
    if (owner instanceof ModelWorkspace) {
      const cues = name === "cue lists" || name === "cue list" ? owner.lists : owner.allCues();
      if (id === null) return cues.map((_, index) => new PlacedCue(() => cues, index));
      // Ids are compared exactly here, including upper and lower case.
      const found = cues.find((cue) => cue.id === id);
      if (found) return found;
      throw noSuchObject(`${name} id "${id}"`);
    }
    const cue = this.#cue(owner);
    if (name === "cue") {
      const child = cue.cues.find((other) => other.id === id);
      if (child) return child;
      throw noSuchObject(`cue id "${id}"`);
    }
    // Apart from Groups, only cue lists have cues, and they are recognised by having no parent.
    if (name !== "cues" || (cue.type !== "Group" && cue.parent)) throw noSuchObject(name);
    return cue.cues.map((_, index) => new PlacedCue(() => cue.cues, index));
  }

  property(owner: ScriptValue, name: string): ScriptValue {
    if (owner instanceof ModelWorkspace) return this.#workspaceProperty(owner, name);
    const cue = this.#cue(owner);
    const term = termOf(name);
    if (term.owner !== "cue" || (term.types && !term.types.includes(cue.type))) {
      throw noSuchObject(`${name} of a ${cue.type} cue`);
    }
    // Refused even for a Text cue. Scripts get the text through `RAW_TEXT`, which `termOf` maps to
    // the same term.
    if (name === "text")
      throw new ScriptError("The word `text` may ask for a conversion: use its raw form.", -1700);
    if (name !== "properties") return this.#cueProperty(cue, name);
    if (!this.model.hasProperties) throw noSuchObject("properties");
    // The id and type aren't among the cue's values, so they are added. The text is left out, so a
    // script has to ask for it separately.
    const names = ["uniqueid", "q type", ...Object.keys(cue.values).filter((value) => value !== "text")];
    return new ScriptRecord(Object.fromEntries(names.map((field) => [field, this.#cueProperty(cue, field)])));
  }

  #cueProperty(cue: ModelCue, name: string): ScriptValue {
    switch (name) {
      case "uniqueid":
        return cue.id;
      case "q type":
        return cue.type;
      case "duration":
        // Computed for a Group, so its stored value isn't what a script reads.
        return durationOf(cue);
      case "notes":
        // QLab returns line breaks as carriage returns.
        return String(cue.values.notes).replaceAll("\n", "\r");
      case "parent":
        if (!cue.parent) throw noSuchObject("parent of a cue list");
        return cue.parent;
      case "parent list":
        return cue.list;
      case "mode":
      case "continue mode":
        return new ScriptConstant(String(cue.values[name]));
      case RAW_TEXT:
        return String(cue.values.text).replaceAll("\n", "\r");
      case "text format":
        // An empty text has no characters that could have a style.
        if (cue.values.text === "") return [];
        // One record for each run of characters in the same font. The colour needs a record of its
        // own, because scripts read it as a nested one.
        return shownFormat(cue.values).map(
          ({ rgbacolor, ...run }) => new ScriptRecord({ ...run, rgbacolor: new ScriptRecord(rgbacolor) }),
        );
      case "script source":
        // An empty script source is reported as a missing value, not as an empty text.
        return cue.values[name] === "" ? null : cue.values[name];
      default:
        return cue.values[name];
    }
  }

  #workspaceProperty(workspace: ModelWorkspace, name: string): ScriptValue {
    const values: Record<string, ScriptValue> = {
      "unique id": workspace.id,
      name: workspace.name,
      path: workspace.path,
      modified: workspace.isModified,
      "edit mode": workspace.isEditMode,
      "show mode": workspace.isShowMode,
      "active cues": workspace.activeCues,
      "current cue list": workspace.currentList,
      selected: workspace.selected,
    };
    if (!(name in values)) throw noSuchObject(`${name} of a workspace`);
    return values[name];
  }

  setProperty(owner: ScriptValue, name: string, value: ScriptValue): void {
    // Comes first, so a read-only term fails the same way for workspaces and cues.
    if (termOf(name).isReadOnly) throw new ScriptError(`Can’t set ${name}.`, -10006);
    if (owner instanceof ModelWorkspace) {
      if (name === "current cue list") {
        owner.currentList = this.#cue(value);
        // The old selection belongs to the list that is no longer shown.
        owner.selected = [];
      } else if (name === "selected") {
        // Scripts may pass one cue or a list of cues.
        const cues = (Array.isArray(value) ? value : [value]).map((item) => this.#cue(item));
        // Only the visible cue list has a selection. It may not be possible to select nothing.
        const selected = cues.filter((cue) => cue.list === owner.currentList);
        // If no cue of the visible list remains, the previous selection stays and no error is
        // raised.
        if (selected.length > 0) owner.selected = selected;
      } else throw new ScriptError(`Nothing here sets ${name} of a workspace.`, -10006);
      return;
    }
    const cue = this.#cue(owner);
    const { types } = termOf(name);
    if (types && !types.includes(cue.type))
      throw new ScriptError(`Can’t set ${name} of a ${cue.type} cue.`, -10006);
    // The model stores plain values, so constants and records are converted first.
    this.#workspaceOf(cue).setCueValue(cue, name, plain(value));
  }

  /** Creates a cue. Returns nothing, because QLab's own result is not reliable. */
  make(target: ScriptValue, type: ScriptValue): void {
    if (!(target instanceof ModelWorkspace)) throw new ScriptError("Only a workspace makes cues.", -1708);
    if (!["Text", "Group", "Script", "Memo"].includes(String(type))) {
      throw new ScriptError(`Can’t make a cue of type ${type}.`, -10000);
    }
    target.make(String(type));
  }

  move(
    moved: ScriptValue,
    to: { readonly where: "end" | "before" | "after"; readonly of: ScriptValue },
  ): void {
    const cue = this.#cue(moved);
    const place = this.#cue(to.of);
    const workspace = this.#workspaceOf(cue);
    if (to.where === "end") {
      workspace.move(cue, place, null);
      return;
    }
    if (!place.parent) throw noSuchObject("a place beside a cue list");
    // The moved cue is left out, because it will be gone from its old place when the model inserts
    // it. With A, B and C, moving A after B leaves B and C, so the next one is C and the result is
    // B, A, C. After the last cue there is no next one, and null means the end.
    const siblings = place.parent.cues.filter((other) => other !== cue);
    const next = to.where === "before" ? place : siblings[siblings.indexOf(place) + 1];
    workspace.move(cue, place.parent, next ?? null);
  }

  delete(deleted: ScriptValue): void {
    const cue = this.#cue(deleted);
    this.#workspaceOf(cue).delete(cue);
  }

  collapse(collapsed: ScriptValue): void {
    const cue = this.#cue(collapsed);
    if (cue.type !== "Group") throw new ScriptError(`Can’t collapse a ${cue.type} cue.`, -10000);
    cue.isOpen = false;
  }

  /** Converts cues in a result to references by position, however the script asked for them. */
  answer(value: ScriptValue): ScriptValue {
    if (Array.isArray(value)) return value.map((item) => this.answer(item));
    if (!(value instanceof ModelCue)) return value;
    const { parent } = value;
    if (!parent) {
      const { lists } = this.#workspaceOf(value);
      // The index is fixed now, but the array is the live one, so the reference follows the
      // position and not the list.
      return new PlacedCue(() => lists, lists.indexOf(value));
    }
    // The parent becomes a reference by position too and is resolved again on each use. Moving a
    // surrounding Group therefore changes what the nested reference finds.
    const holder = this.answer(parent);
    return new PlacedCue(() => this.#cue(holder).cues, parent.cues.indexOf(value));
  }

  #cue(value: ScriptValue): ModelCue {
    // An index past the end gives undefined, which fails the next check like any other value that
    // isn't a cue.
    const cue = value instanceof PlacedCue ? value.siblings()[value.index] : value;
    if (!(cue instanceof ModelCue)) throw noSuchObject("a cue");
    // Called only for its check, which throws for a deleted cue.
    this.#workspaceOf(cue);
    return cue;
  }

  #workspaceOf(cue: ModelCue): ModelWorkspace {
    const workspace = this.model.workspaces.find(({ lists }) => lists.includes(cue.list));
    // A deleted cue still knows its parent, so the parent must be asked whether it still contains
    // the cue.
    const isThere = cue.parent === null || cue.parent.cues.includes(cue);
    if (!workspace || !isThere) throw noSuchObject(`cue id "${cue.id}"`);
    return workspace;
  }
}

function termOf(name: string): PropertyTerm {
  const term = PROPERTY_TERMS[name === RAW_TEXT ? "text" : name];
  if (!term) throw noSuchObject(name);
  return term;
}

/**
 * Turns constants into their names and records into objects, at any depth of records. Lists and
 * other values pass unchanged.
 */
function plain(value: ScriptValue): unknown {
  if (value instanceof ScriptConstant) return value.name;
  if (!(value instanceof ScriptRecord)) return value;
  return Object.fromEntries(Object.entries(value.fields).map(([name, field]) => [name, plain(field)]));
}
