/*
 * Imitates the Foundation and AppKit calls that scripts make, with plain JavaScript values inside
 * wrapper objects. A script enters through callClass to get an object and through callObject to
 * use it, and both find the selector in a table. Arguments are wrapped on the way in by
 * toFoundation, and toScript unwraps a result. Dictionaries and arrays live in memory, but files
 * are really read and written.
 */
import { readFileSync, writeFileSync } from "node:fs";
import { QLAB_BUNDLE_ID } from "../dictionary";
import { ScriptError } from "../script-error";

// Doubles for the classes of Apple's Foundation and AppKit that the scripts use.

type Content =
  string | number | boolean | null | Uint8Array | FoundationObject[] | Map<string, FoundationObject>;

/** A Foundation object. Scripts must convert it before they can compare it. */
export class FoundationObject {
  /**
   * The reference is fixed, but a Map or an array inside it is changed in place, so everyone who
   * holds the object sees the change.
   */
  constructor(readonly content: Content) {}

  toScript(): unknown {
    const { content } = this;
    // Converts members at every depth. One member without a counterpart, such as a null, makes the
    // whole list fail.
    if (Array.isArray(content)) return content.map((item) => item.toScript());
    if (content instanceof Map || content instanceof Uint8Array || content === null) {
      throw new ScriptError("Can’t make the object into a value of the script.", -1700);
    }
    return content;
  }
}

/**
 * The values arrive as the script gave them, wrapped or not. Each method converts the ones it
 * needs.
 */
type Method = (receiver: FoundationObject, values: readonly unknown[]) => unknown;

/**
 * These three hand out the content itself, not a copy. The methods below rely on that when they
 * set or push.
 */
const dictionaryOf = ({ content }: FoundationObject) => as(content, content instanceof Map);
const listOf = ({ content }: FoundationObject) => as(content, Array.isArray(content)) as FoundationObject[];
const textOf = ({ content }: FoundationObject) => as(content, typeof content === "string") as string;

function as<Value>(value: Value, isSo: boolean): Value & Map<string, FoundationObject> {
  // Calling a method on an object of the wrong kind, such as adding to a text, ends in the same
  // error as an unknown selector.
  if (!isSo) throw new ScriptError("unrecognized selector sent to instance", -10000);
  return value as Value & Map<string, FoundationObject>;
}

const METHODS: Readonly<Record<string, Method>> = {
  "setObject:forKey:": (receiver, [value, key]) => {
    // Keys must be text. A value that is already a Foundation object is stored as that same
    // object, so later changes to it show up here.
    dictionaryOf(receiver).set(textOf(toFoundation(key)), toFoundation(value));
    return null;
  },
  "objectForKey:": (receiver, [key]) => dictionaryOf(receiver).get(textOf(toFoundation(key))) ?? null,
  "addObject:": (receiver, [value]) => {
    listOf(receiver).push(toFoundation(value));
    return null;
  },
  "objectAtIndex:": (receiver, [index]) => {
    // Counts from 0, unlike `item` in a script, where the first position is 1.
    const item = listOf(receiver)[index as number];
    if (!item) throw new ScriptError("index beyond bounds", -10000);
    return item;
  },
  "removeObjectAtIndex:": (receiver, [index]) => {
    listOf(receiver).splice(index as number, 1);
    return null;
  },
  "writeToFile:atomically:": (receiver, [file]) => {
    // Only data can be written. A text or dictionary fails in bytesOf before the file is touched.
    writeFileSync(textOf(toFoundation(file)), bytesOf(receiver));
    return true;
  },
  count: (receiver) => listOf(receiver).length,
  // Counts UTF-16 units, so an emoji is 2 here, while `count of` in a script gives 1.
  length: (receiver) => textOf(receiver).length,
  "stringByReplacingOccurrencesOfString:withString:": (receiver, [from, to]) =>
    new FoundationObject(
      textOf(receiver).replaceAll(textOf(toFoundation(from)), () => textOf(toFoundation(to))),
    ),
  "initWithData:encoding:": (_receiver, [data, encoding]) => {
    // The encoding must be the number 4, not a text or a wrapped number. The receiver is ignored,
    // and the decoded text is a new object.
    if (encoding !== 4) throw new ScriptError("Only UTF-8 is expected here.");
    return new FoundationObject(Buffer.from(bytesOf(data)).toString("utf8"));
  },
};

const CLASSES: Readonly<Record<string, Readonly<Record<string, (values: readonly unknown[]) => unknown>>>> = {
  NSMutableDictionary: { dictionary: () => new FoundationObject(new Map()) },
  NSMutableArray: { array: () => new FoundationObject([]) },
  NSNull: { null: () => new FoundationObject(null) },
  NSNumber: {
    "numberWithBool:": ([value]) => new FoundationObject(value === true),
  },
  NSString: {
    alloc: () => new FoundationObject(""),
    "stringWithString:": ([value]) => toFoundation(value),
  },
  NSData: {
    "dataWithContentsOfFile:": ([file]) => {
      try {
        return new FoundationObject(readFileSync(textOf(toFoundation(file))));
      } catch {
        // A file that can't be read gives null, which the script sees as `missing value`, not an
        // error.
        return null;
      }
    },
  },
  NSJSONSerialization: {
    "JSONObjectWithData:options:error:": ([data]) => {
      try {
        const json = Buffer.from(bytesOf(data)).toString("utf8");
        // Apple's parser rejects a text with an unpaired surrogate in an escape.
        const value: unknown = JSON.parse(json, (_key, member) => {
          // With the `u` flag a proper pair counts as one character, so only a lone half matches.
          // The error thrown here is caught below and makes the whole parse return null, as broken
          // JSON does.
          if (typeof member === "string" && /\p{Surrogate}/u.test(member))
            throw new Error("Half a character.");
          return member;
        });
        return fromJson(value);
      } catch {
        return null;
      }
    },
    "dataWithJSONObject:options:error:": ([value]) =>
      new FoundationObject(Buffer.from(JSON.stringify(toJson(toFoundation(value))))),
  },
};

/**
 * The member of the list that stands for a running QLab. A script can count that list, but
 * converting it fails because the content is null.
 */
const NULLS = new FoundationObject(null);

export function callClass(
  name: string,
  selector: string,
  values: readonly unknown[],
  {
    frameworks,
    isQlabRunning,
  }: { readonly frameworks: ReadonlySet<string>; readonly isQlabRunning: boolean },
): unknown {
  // The framework is checked before the selector, so a script without the `use` line fails even
  // for a method that exists.
  const framework = name === "NSRunningApplication" ? "AppKit" : "Foundation";
  if (!frameworks.has(framework))
    throw new ScriptError(`${name} needs “use framework "${framework}"”.`, -1728);
  if (name === "NSRunningApplication" && selector === "runningApplicationsWithBundleIdentifier:") {
    // The list has one member if QLab runs and the identifier matches exactly, otherwise none.
    return new FoundationObject(isQlabRunning && values[0] === QLAB_BUNDLE_ID ? [NULLS] : []);
  }
  // An unknown class and an unknown selector both end in the error below.
  const method = CLASSES[name]?.[selector];
  if (!method) throw new ScriptError(`+[${name} ${selector}]: unrecognized selector sent to class`, -10000);
  return method(values);
}

export function callObject(receiver: unknown, selector: string, values: readonly unknown[]): unknown {
  const method = METHODS[selector];
  // A plain text or list of the script isn't a Foundation object. It has no methods until it is
  // wrapped, for example with stringWithString:.
  if (!(receiver instanceof FoundationObject) || !method) {
    throw new ScriptError(`-[${selector}]: unrecognized selector sent to instance`, -10000);
  }
  return method(receiver, values);
}

function toFoundation(value: unknown): FoundationObject {
  // An existing object is passed on as it is, which keeps its identity. A script's list becomes a
  // new array, so later additions don't reach the original.
  if (value instanceof FoundationObject) return value;
  if (typeof value === "string" || typeof value === "number" || typeof value === "boolean") {
    return new FoundationObject(value);
  }
  if (Array.isArray(value)) return new FoundationObject(value.map(toFoundation));
  // Records and `missing value` end here. A null inside a dictionary has to be made with NSNull.
  throw new ScriptError("The value has no counterpart in Foundation.", -10000);
}

function bytesOf(value: unknown): Uint8Array {
  if (value instanceof FoundationObject && value.content instanceof Uint8Array) return value.content;
  // The null from a file that couldn't be read also ends here.
  throw new ScriptError("data parameter is nil", -10000);
}

function fromJson(value: unknown): FoundationObject {
  if (Array.isArray(value)) return new FoundationObject(value.map(fromJson));
  if (typeof value === "object" && value !== null) {
    return new FoundationObject(
      new Map(Object.entries(value).map(([key, member]) => [key, fromJson(member)])),
    );
  }
  // A null in the JSON becomes an object that holds null. `objectForKey:` can thus tell it from an
  // absent key, which gives a bare null.
  return new FoundationObject(value as Content);
}

/**
 * The reverse of fromJson: wrappers are removed at every depth and a Map becomes a plain object,
 * ready for JSON.stringify. Bytes have no form in JSON and are refused.
 */
function toJson({ content }: FoundationObject): unknown {
  if (Array.isArray(content)) return content.map(toJson);
  if (content instanceof Map) {
    return Object.fromEntries([...content].map(([key, member]) => [key, toJson(member)]));
  }
  if (content instanceof Uint8Array) throw new ScriptError("Invalid type in JSON write", -10000);
  return content;
}
