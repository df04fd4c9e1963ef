import { QLAB_NOT_RUNNING, targetChanged } from "./script-failure";

export const QLAB_BUNDLE_ID = "com.figure53.QLab.5";

/** Opens an AppleScript block that understands QLab's own terms. */
export const TELL_QLAB = `tell application id "${QLAB_BUNDLE_ID}"`;

// Rules for all scripts, which the tests enforce. Data comes as an argument or in a file, never in the
// source. A `tell` block for QLab contains only QLab's terms and calls of our own handlers, because words
// like `text` or `name` mean something else there. The variable of a `repeat with … in` loop is a reference,
// so take its `contents`.

/**
 * The beginning of every script. Missing values are represented by -999999 for a number, -1 for a layer and
 * an empty text. They become null in the answer.
 */
export const APPLESCRIPT_JSON_HELPERS = `use AppleScript version "2.5"
use framework "Foundation"
use framework "AppKit"
use scripting additions

on lnqJsonEncode(theValue)
	set theData to current application's NSJSONSerialization's dataWithJSONObject:theValue options:0 |error|:(missing value)
	if theData is missing value then error "QLab response could not be encoded as JSON."
	set theJson to current application's NSString's alloc()'s initWithData:theData encoding:4
	return theJson as text
end lnqJsonEncode

-- Returns missing value if the file doesn't exist or isn't JSON.
on lnqReadJsonFile(thePath)
	set theData to current application's NSData's dataWithContentsOfFile:thePath
	if theData is missing value then return missing value
	return current application's NSJSONSerialization's JSONObjectWithData:theData options:0 |error|:(missing value)
end lnqReadJsonFile

on lnqNewDictionary()
	return current application's NSMutableDictionary's dictionary()
end lnqNewDictionary

on lnqNewList()
	return current application's NSMutableArray's array()
end lnqNewList

on lnqAdd(theList, theValue)
	theList's addObject:theValue
end lnqAdd

on lnqPut(theDictionary, theKey, theValue)
	theDictionary's setObject:theValue forKey:theKey
end lnqPut

on lnqPutText(theDictionary, theKey, theValue)
	lnqPut(theDictionary, theKey, theValue as text)
end lnqPutText

on lnqPutBool(theDictionary, theKey, theValue)
	lnqPut(theDictionary, theKey, current application's NSNumber's numberWithBool:theValue)
end lnqPutBool

on lnqPutNull(theDictionary, theKey)
	lnqPut(theDictionary, theKey, current application's NSNull's |null|())
end lnqPutNull

on lnqPutMaybeText(theDictionary, theKey, theValue)
	set theWords to lnqText(theValue)
	if theWords is in {"", "none", "unpatched"} then
		lnqPutNull(theDictionary, theKey)
	else
		lnqPut(theDictionary, theKey, theWords)
	end if
end lnqPutMaybeText

on lnqPutStageName(theDictionary, theStageName, theStageId)
	if lnqText(theStageId) is in {"", "none"} then
		lnqPutNull(theDictionary, "stageName")
	else
		lnqPutMaybeText(theDictionary, "stageName", theStageName)
	end if
end lnqPutStageName

on lnqPutMeasurement(theDictionary, theKey, theNumber)
	if theNumber is -999999 then
		lnqPutNull(theDictionary, theKey)
	else
		lnqPut(theDictionary, theKey, theNumber as real)
	end if
end lnqPutMeasurement

on lnqText(theValue)
	if theValue is missing value then return ""
	return theValue as text
end lnqText

-- QLab may return line ends as carriage returns.
on lnqWithLineFeeds(theWords)
	set theString to current application's NSString's stringWithString:theWords
	set theString to theString's stringByReplacingOccurrencesOfString:"\\r\\n" withString:"\\n"
	return (theString's stringByReplacingOccurrencesOfString:"\\r" withString:"\\n") as text
end lnqWithLineFeeds

on lnqNow()
	return do shell script "/bin/date -u +%Y-%m-%dT%H:%M:%S.000Z"
end lnqNow

-- Asks macOS instead of QLab, because an event would start QLab and might need the user's permission.
on lnqIsQlabRunning()
	set theInstances to current application's NSRunningApplication's runningApplicationsWithBundleIdentifier:"${QLAB_BUNDLE_ID}"
	return ((theInstances's |count|()) as integer) > 0
end lnqIsQlabRunning

on lnqRequireQlab()
	if not lnqIsQlabRunning() then error "${QLAB_NOT_RUNNING}"
end lnqRequireQlab

-- Rethrows errors that concern QLab as a whole, such as a time-out. Further events would only fail, too.
on lnqPassOn(theMessage, theNumber)
	if theNumber is in {-1712, -1743, -1744, -609, -600, -128} then error theMessage number theNumber
end lnqPassOn

on lnqFindWorkspace(theWorkspaceId)
	${TELL_QLAB}
		set theWorkspaces to workspaces
		repeat with theItem in theWorkspaces
			set theWorkspace to contents of theItem
			if my lnqText(unique id of theWorkspace) is theWorkspaceId then return theWorkspace
		end repeat
	end tell
	${targetChanged("workspace identity changed")}
end lnqFindWorkspace
`;

export function jsonObjectScript(body: string): string {
  return `${APPLESCRIPT_JSON_HELPERS}\n${body}`;
}
