/** Events of the DevTools protocol, with the fields that the shell reads. */
export interface EngineEvents {
  readonly "Target.attachedToTarget": {
    readonly sessionId: string;
    readonly targetInfo: { readonly targetId: string };
  };
  readonly "Target.detachedFromTarget": { readonly sessionId: string };
  readonly "Target.targetDestroyed": { readonly targetId: string };
  readonly "Target.targetCrashed": {
    readonly targetId: string;
    readonly status: string;
    readonly errorCode: number;
  };
  readonly "Page.loadEventFired": { readonly timestamp: number };
  readonly "Page.frameNavigated": { readonly frame: EngineFrame };
  readonly "Page.frameRequestedNavigation": { readonly frameId: string };
  readonly "Page.navigatedWithinDocument": { readonly frameId: string; readonly url: string };
  readonly "Page.javascriptDialogOpening": { readonly type: "alert" | "beforeunload" | "confirm" | "prompt" };
  readonly "Runtime.executionContextCreated": {
    readonly context: {
      readonly id: number;
      readonly name: string;
      readonly auxData: { readonly isDefault: boolean; readonly frameId: string };
    };
  };
  readonly "Runtime.bindingCalled": {
    readonly name: string;
    readonly payload: string;
    readonly executionContextId: number;
  };
  readonly "Runtime.consoleAPICalled": {
    readonly type: string;
    readonly args: readonly EngineValue[];
    readonly executionContextId: number;
    readonly stackTrace?: {
      readonly callFrames: readonly { readonly url: string; readonly lineNumber: number }[];
    };
  };
  readonly "Runtime.exceptionThrown": {
    readonly exceptionDetails: {
      readonly text: string;
      readonly url?: string;
      readonly lineNumber: number;
      readonly exception?: EngineValue;
    };
  };
  readonly "Fetch.requestPaused": {
    readonly requestId: string;
    readonly frameId: string;
    readonly resourceType: string;
    readonly request: { readonly url: string };
  };
}

export interface EngineFrame {
  readonly id: string;
  readonly url: string;
  readonly urlFragment?: string;
}

export interface EngineValue {
  readonly type: string;
  readonly value?: unknown;
  readonly unserializableValue?: string;
  readonly description?: string;
  readonly objectId?: string;
}
