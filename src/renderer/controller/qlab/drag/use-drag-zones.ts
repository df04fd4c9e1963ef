/*
 * Ties the life of a `DragZones` object to one prepared transfer and one set of visible rows. Its
 * reports go into the page's drag state, from which `dragChoiceOf` tells whether the rows are
 * ready.
 */
import { type RefObject, useEffect } from "react";
import { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { QlabView } from "../page-view";
import type { QlabPage } from "../qlab-page";
import { dragChoiceOf } from "./drag-choice";
import { DragZones } from "./drag-zones";

/** Makes the rows of prepared captions draggable out of the window. */
export function useDragZones(page: QlabPage, view: QlabView, list: RefObject<HTMLElement | null>): void {
  const { mountKey } = dragChoiceOf(view);
  const { status, transferId } = view.qlab?.drag ?? {};
  const isShown = view.active && view.dialog !== "display";
  const transfer = isShown && status === "ready" ? transferId : null;
  useEffect(() => {
    if (!transfer || !list.current) return;
    const setMounted = (mounted: string | null) => {
      // Read at the time of the call, because the drag state changes while the effect stays in
      // place.
      const { drag } = page.view;
      if (drag.mounted !== mounted) page.change({ drag: { ...drag, mounted } });
    };
    const zones = new DragZones({
      list: list.current,
      mount: (rows) => page.qlab.mountDrag({ transferId: transfer, rows }),
      // Stores the key and not just a flag, so that the zones stop counting as mounted once other
      // rows are visible.
      onMounted: (isGraspable) => setMounted(isGraspable ? mountKey : null),
      onFailed: (reason) => {
        const code = `DODAZEZEV_QLAB_NATIVE_MOUNT_${reason}`;
        console.warn(`[dodazezev-qlab] ${code}`);
        page.change({ message: `${qlabPageCopy(page.view.locale).failed} · ${code}` });
        void page.qlab.clearDrag(transfer);
      },
    });
    return () => zones.end();
  }, [page, list, transfer, mountKey]);
}
