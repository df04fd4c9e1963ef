import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSetup } from "@lanternquill/projection-core/settings/setup-schema";
import type { ScreenSettingMode } from "@lanternquill/shared-ui/projection-settings/screen-fields";
import { editSettings, type SettingsEdit } from "@lanternquill/shared-ui/projection-settings/settings-edits";
import { useLayoutEffect, useState, useSyncExternalStore } from "react";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import {
  copyEditableProjectionSettings,
  projectionSettingsAreUnified,
  workingSettings,
} from "./native-projection-settings-model";
import { SettingsWriter } from "./settings-writer";

type EditorBridge = Pick<ControllerBridge, "updateProjectionSettings" | "rememberProjectionSettingsView">;

/** Which outputs the operator edits, and the way of each edit to them. One for each show. */
export function useSettingsEditor(
  bridge: EditorBridge,
  { package: activePackage, projection }: DodazezevSnapshot,
  report: (failure: DodazezevActionResult | undefined, operation: "apply" | "save") => void,
) {
  const { outputs, settingsView } = projection;
  const [writer] = useState(() => new SettingsWriter(bridge));
  const drafts = useSyncExternalStore(writer.subscribe, () => writer.drafts);
  useLayoutEffect(() => writer.see(outputs), [writer, outputs]);
  useLayoutEffect(() => () => writer.close(), [writer]);

  const [mode, setMode] = useState<ScreenSettingMode>(
    () =>
      settingsView?.mode ??
      (projectionSettingsAreUnified(outputs.map(({ settings }) => settings)) ? "unified" : "per-screen"),
  );
  const [selectedOutputId, setSelectedOutputId] = useState(settingsView?.selectedOutputId ?? "main");

  const working = outputs.map((output) => ({ output, settings: workingSettings(drafts, output) }));
  const screenCount = working[0]?.settings.setup.screenCount ?? "1";
  const enabled = working.filter(({ output }) => output.enabled).slice(0, Number(screenCount));
  const visible = enabled.length > 0 ? enabled : working.slice(0, 1);
  const selected = visible.find(({ output }) => output.outputId === selectedOutputId) ?? visible[0];
  const visibleIds = visible.map(({ output }) => output.outputId);
  const selectedIds = selected ? [selected.output.outputId] : [];

  const write = async (outputIds: readonly ProjectionOutputId[], edit: SettingsEdit): Promise<boolean> => {
    const result = await writer.edit(outputIds, edit);
    report(result.ok ? undefined : result, "apply");
    return result.ok;
  };
  const rememberView = async (view: { mode: ScreenSettingMode; selectedOutputId: ProjectionOutputId }) => {
    const result = await bridge.rememberProjectionSettingsView(view).catch(
      (): DodazezevActionResult => ({
        ok: false,
        code: "internal_error",
        diagnosticCode: "DODAZEZEV_SETTINGS_VIEW_SAVE_FAILED",
      }),
    );
    if (!result.ok) report(result, "save");
  };

  return {
    writer,
    drafts,
    mode,
    screenCount,
    /** The outputs that the editor shows, with what they will have. */
    visible,
    selected,
    edit: editSettings((edit) => void write(mode === "unified" ? visibleIds : selectedIds, edit)),
    selectOutput: (outputId: ProjectionOutputId) => {
      setSelectedOutputId(outputId);
      void rememberView({ mode, selectedOutputId: outputId });
    },
    setLanguage: (outputId: ProjectionOutputId, language: string) => {
      if (!activePackage?.languages.includes(language)) return;
      void write([outputId], (own) => ({ ...own, preset: { ...own.preset, language } }));
    },
    /** All screens get the settings of the selected one before they are edited as one. */
    changeMode: async (next: ScreenSettingMode) => {
      if (next === mode || !selected) return;
      const { settings } = selected;
      const isReady =
        next === "per-screen" ||
        (await write(visibleIds, (own) => copyEditableProjectionSettings(settings, own)));
      if (!isReady) return;
      setMode(next);
      void rememberView({ mode: next, selectedOutputId });
    },
    setScreenCount: async (count: ProjectionSetup["screenCount"]) => {
      const allIds = outputs.map(({ outputId }) => outputId);
      const withCount =
        (to: ProjectionSetup["screenCount"]): SettingsEdit =>
        (own) => ({ ...own, setup: { ...own.setup, screenCount: to } });
      // A refused count must not come back with a later edit: it would close windows.
      if (!(await write(allIds, withCount(count)))) writer.amend(allIds, withCount(screenCount));
    },
  };
}
