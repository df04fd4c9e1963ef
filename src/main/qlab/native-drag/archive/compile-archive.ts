/*
 * Builds the archive for a drag from a checked template file and the selected captions. The
 * template is read anew for each drag, the rows are validated and sorted, and each one becomes a
 * Group in the template's archive. At the end, the root list is replaced by one that refers to the
 * new Groups. Any step may throw, and then there is no partial result.
 */
import { readFile } from "node:fs/promises";
import path from "node:path";
import { QLAB_AUTHORING_MAX_ARCHIVE_BYTES } from "../../../../common/qlab/authoring-records";
import { bridgeScriptSource } from "../../go-input/bridge-script";
import { type CueTemplate, readCueTemplate, TEMPLATE_NAME, type TemplateReview } from "./cue-template";
import { type CueSelection, type DraggableCue, validateManifestRows } from "./draggable-cues";
import { type DroppedGroup, makeGroup } from "./dropped-cues";

/**
 * 100,663,296 bytes. Compared with the estimate only; the written archive has its own limit.
 */
const MAX_ARCHIVE_PRECHECK_BYTES = 96 * 1024 * 1024;
const MAX_STAGES = 64;

export type DragSelection = CueSelection & {
  /** The file from which the Script cues will read the launch token. Absent for the default one. */
  readonly tokenFilePath?: string | undefined;
};

/** The dragged cues in the format in which QLab copies them. */
export type CompiledDrag = {
  readonly archive: Buffer;
  /**
   * The caller's id unchanged. It is also part of each Group's marker.
   */
  readonly transferId: string;
  /** In the order of the show. */
  readonly groups: readonly DroppedGroup[];
};

export async function compileQlabNativeDragArchive(
  selection: DragSelection,
  { folder, review }: { readonly folder: string; readonly review: TemplateReview },
): Promise<CompiledDrag> {
  // A file that can't be read rejects here, before any row is looked at.
  const template = await readFile(path.join(folder, TEMPLATE_NAME));
  return compileQlabNativeDragArchiveFromTemplate(template, selection, review);
}

export function compileQlabNativeDragArchiveFromTemplate(
  file: Uint8Array,
  selection: DragSelection,
  review: TemplateReview,
): CompiledDrag {
  // Without stages, a caption that names one is refused.
  const { manifest, transferId, stages = [], tokenFilePath } = selection;
  if (stages.length > MAX_STAGES) {
    throw new Error("The verified saved-workspace stage binding list is invalid.");
  }
  const template = readCueTemplate(file, review);
  // Has to come before the estimate, which needs the checked bridge messages.
  const cues = validateManifestRows(selection);
  assertSizeInReach(file.length, cues, tokenFilePath);
  const made = cues.map((cue) => makeGroup(template, cue, { manifest, stages }));
  const archive = writeGroups(template, made);
  // A reference means something only inside this archive, so callers don't get it.
  const groups = made.map(({ reference: _, ...group }) => group);
  return { archive, transferId, groups };
}

function writeGroups(
  { archive, root }: CueTemplate,
  groups: readonly ReturnType<typeof makeGroup>[],
): Buffer {
  const items = groups.map(({ reference }) => reference);
  // Copying `root` keeps its other fields, such as the class, while the template's own Group drops
  // out of the list.
  const written = archive.write(archive.addObject({ ...root, "NS.objects": items }));
  // The estimate is rough, so the real size is checked too.
  if (written.length <= QLAB_AUTHORING_MAX_ARCHIVE_BYTES) return written;
  throw new Error("The selected QLab native drag is larger than the supported 128 MiB archive limit.");
}

/** Estimates the size first, because creating an archive that is too large takes long. */
function assertSizeInReach(
  templateBytes: number,
  cues: readonly DraggableCue[],
  tokenFilePath: string | undefined,
): void {
  let estimate = templateBytes;
  for (const { row, bridgeMessage } of cues) {
    const texts = [
      row.notes ?? "",
      bridgeScriptSource(bridgeMessage, tokenFilePath),
      ...row.projectionOutputs.flatMap(({ text, id, qlab }) => [text, id, qlab.qName]),
    ];
    // A flat share for the objects around the texts: 2048 + 512 × 2 = 3072 bytes for a caption
    // with one output.
    estimate += 2048 + 512 * (row.projectionOutputs.length + 1);
    // A binary property list needs at most two bytes for each UTF-16 unit.
    for (const text of texts) estimate += 2 * text.length;
    // Checked after each caption to stop early. With 16 outputs each, the flat shares alone are
    // 10,752 bytes a caption, so 10,000 captions exceed the limit.
    if (estimate > MAX_ARCHIVE_PRECHECK_BYTES) {
      throw new Error(
        "The selected QLab cue archive is predicted to exceed the safe 128 MiB native drag limit. Reduce the selected rows and try again.",
      );
    }
  }
}
