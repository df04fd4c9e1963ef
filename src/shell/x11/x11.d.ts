/** Types for the parts of the package "x11" that the shell uses. The package has none itself. */
declare module "x11" {
  /** Returns true if the error was handled. Otherwise the client emits it. */
  export type Reply<Result> = (error: Error | null | undefined, result: Result) => boolean | undefined;

  export interface XEvent {
    /** Undefined for events that the package can't parse. */
    readonly name?: string;
    readonly type: number;
    /** The window that the event is about. */
    readonly wid: number;
    /** In structure events, the window whose listener receives it. */
    readonly event?: number;
    readonly parent?: number;
    /** Position relative to the parent window. */
    readonly x?: number;
    readonly atom?: number;
    /** Why and how the keyboard focus changed. */
    readonly mode?: number;
    readonly detail?: number;
    readonly width?: number;
    readonly height?: number;
    readonly overrideRedirect?: boolean | number;
    readonly message_type?: number;
    /** Content of a message from another program. */
    readonly data?: readonly number[];
  }

  export interface WindowValues {
    readonly backgroundPixel?: number;
    readonly backgroundPixmap?: number;
    readonly overrideRedirect?: number;
    readonly eventMask?: number;
  }

  export interface WindowPlace {
    readonly x?: number;
    readonly y?: number;
    readonly width?: number;
    readonly height?: number;
    readonly stackMode?: number;
    readonly sibling?: number;
  }

  /** Relative to the parent window. */
  export interface WindowGeometry {
    readonly xPos: number;
    readonly yPos: number;
    readonly width: number;
    readonly height: number;
    /** Bits for each pixel. */
    readonly depth: number;
  }

  export interface XProperty {
    readonly type: number;
    readonly format: number;
    readonly data: Buffer;
  }

  export interface Randr {
    readonly firstEvent: number;
    readonly NotifyMask: {
      readonly ScreenChange: number;
      readonly CrtcChange: number;
      readonly OutputChange: number;
    };
    SelectInput(window: number, mask: number): void;
    GetScreenResourcesCurrent(
      window: number,
      reply: Reply<{ readonly outputs: readonly number[]; readonly config_timestamp: number }>,
    ): void;
    GetOutputInfo(
      output: number,
      timestamp: number,
      reply: Reply<{ readonly name: string; readonly crtc: number }>,
    ): void;
    GetCrtcInfo(
      crtc: number,
      timestamp: number,
      reply: Reply<{
        readonly x: number;
        readonly y: number;
        readonly width: number;
        readonly height: number;
        readonly rotation: number;
      }>,
    ): void;
    GetOutputPrimary(window: number, reply: Reply<number>): void;
    GetOutputProperty(
      output: number,
      property: number,
      type: number,
      offset: number,
      length: number,
      isDeleted: boolean,
      isPending: boolean,
      reply: Reply<{ readonly data: Buffer }>,
    ): void;
  }

  export interface ResourceExtension {
    readonly ClientIdMask: { readonly LocalClientPID: number };
    QueryClientIds(
      clients: readonly { readonly client: number; readonly mask: number }[],
      reply: Reply<readonly { readonly value: readonly number[] }[]>,
    ): void;
  }

  export interface ScreenSaver {
    Suspend(isSuspended: boolean): void;
  }

  interface Extensions {
    readonly randr: Randr;
    readonly res: ResourceExtension;
    readonly "screen-saver": ScreenSaver;
  }

  export interface XClient {
    on(name: "event", listener: (event: XEvent) => void): this;
    on(name: "error", listener: (error: Error) => void): this;
    readonly stream: NodeJS.ReadableStream;
    /** Bits of an id that the client chooses itself. The others identify the client. */
    readonly display: { readonly resource_base: number; readonly resource_mask: number };
    require<Name extends keyof Extensions>(name: Name, done: Reply<Extensions[Name]>): void;
    terminate(): void;
    /** False ends the screen saver and restarts the idle time. */
    ForceScreenSaver(isActivated: boolean): void;
    AllocID(): number;
    InternAtom(onlyIfExists: boolean, name: string, reply: Reply<number>): void;
    GetProperty(
      isDeleted: number,
      window: number,
      property: number,
      type: number,
      offset: number,
      length: number,
      reply: Reply<XProperty>,
    ): void;
    ChangeProperty(
      mode: number,
      window: number,
      property: number,
      type: number,
      format: 8 | 32,
      data: Buffer | readonly number[],
    ): void;
    DeleteProperty(window: number, property: number): void;
    CreateWindow(
      id: number,
      parent: number,
      x: number,
      y: number,
      width: number,
      height: number,
      border: number,
      depth: number,
      kind: number,
      visual: number,
      values: WindowValues,
    ): void;
    CreatePixmap(id: number, drawable: number, depth: number, width: number, height: number): void;
    FreePixmap(id: number): void;
    /** Each rectangle is four numbers: its place, width and height. */
    PolyFillRectangle(drawable: number, graphicsContext: number, rectangles: readonly number[]): void;
    FreeGC(id: number): void;
    CreateGC(
      id: number,
      drawable: number,
      values: { readonly subwindowMode: number; readonly graphicsExposures: number },
    ): void;
    GetSelectionOwner(selection: number, reply: Reply<number>): void;
    CopyArea(
      from: number,
      to: number,
      graphicsContext: number,
      fromX: number,
      fromY: number,
      toX: number,
      toY: number,
      width: number,
      height: number,
    ): void;
    GetInputFocus(reply: Reply<{ readonly focus: number }>): void;
    /** `revertTo` 2 means the parent window. */
    SetInputFocus(window: number, revertTo: 0 | 1 | 2): void;
    /** Closes the connection that created this window, or destroys the windows that have outlived it. */
    KillClient(window: number): void;
    DestroyWindow(window: number): void;
    ChangeWindowAttributes(window: number, values: WindowValues): void;
    ConfigureWindow(window: number, place: WindowPlace, done?: Reply<undefined>): void;
    ReparentWindow(window: number, parent: number, x: number, y: number): void;
    MapWindow(window: number): void;
    UnmapWindow(window: number): void;
    QueryTree(
      window: number,
      reply: Reply<{ readonly parent: number; readonly children: readonly number[] }>,
    ): void;
    GetWindowAttributes(window: number, reply: Reply<{ readonly mapState: number }>): void;
    GetGeometry(window: number, reply: Reply<WindowGeometry>): void;
    /** What happens to the windows when the connection ends: 0 destroys them, 2 keeps them. */
    SetCloseDownMode(mode: 0 | 2): void;
    TranslateCoordinates(
      from: number,
      to: number,
      x: number,
      y: number,
      reply: Reply<{ readonly destX: number; readonly destY: number }>,
    ): void;
    GetImage(
      format: number,
      drawable: number,
      x: number,
      y: number,
      width: number,
      height: number,
      planeMask: number,
      reply: Reply<{ readonly data: Buffer }>,
    ): void;
    SendEvent(
      destination: number,
      propagate: number,
      eventMask: number,
      /** Or the 32 bytes of an event that the library can't write. */
      event: ({ readonly name: string } & Readonly<Record<string, number | string>>) | Buffer,
    ): void;
    SendClientMessage(
      destination: number,
      window: number,
      messageType: number,
      format: 32,
      data: readonly number[],
    ): void;
  }

  interface Module {
    createClient(
      done: Reply<{ readonly client: XClient; readonly screen: readonly { readonly root: number }[] }>,
    ): XClient;
    readonly eventMask: Readonly<
      Record<"StructureNotify" | "SubstructureNotify" | "PropertyChange" | "FocusChange", number>
    >;
  }

  const x11: Module;
  export default x11;
}
