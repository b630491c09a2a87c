/*
 * Shows the developer's controls for the device and what the host has reported. Changes take three
 * ways. Platform, width and version are stored and the client restarts; permissions are stored and
 * apply from the next check, because `permissionHandler` reads `options` each time; events go to
 * `emitHostEvent` and store nothing. Notices and crashes come the other way, from journals that
 * the lists subscribe to.
 */
import { useState, useSyncExternalStore } from "react";
import { crashes } from "../modules/crash-report";
import { emitHostEvent } from "../modules/events";
import { files } from "../modules/files/files";
import type { Journal } from "../modules/journal";
import { notices } from "../modules/notices";
import { changeOptions, type DeviceOptions, forgetOptions, options } from "../modules/options";
import { page } from "../modules/page";
import "./panel.css";

const KEYBOARD_HEIGHT = 300;

/** The developer panel, which changes the device that the client sees. */
export function Panel() {
  return (
    <>
      <Device />
      <Permissions />
      <Events />
      <Reports />
    </>
  );
}

/** Changes options that the client reads only once, and restarts it. */
function restartWith(changes: Partial<DeviceOptions>): void {
  // Must come before the restart, so that the starting client reads the new values. They are also
  // in `localStorage` then and outlast a reload.
  changeOptions(changes);
  page.restart();
}

async function wipe(): Promise<void> {
  if (!window.confirm("清除本机保存的全部数据（登录、草稿、设置）？")) return;
  // Waited for, so that the client doesn't start again on files that are just being deleted. If it
  // fails, the options stay and nothing restarts.
  await files.wipe();
  forgetOptions();
  page.restart();
}

/**
 * Reads `options` while drawing and keeps no state, so a new value shows when this is drawn again.
 * The width arrives from `Choice` as text, such as "390", and is made a number before it is
 * stored.
 */
function Device() {
  return (
    <section>
      <h2>设备</h2>
      <Choice
        name="系统"
        value={options.platform}
        choices={{ ios: "iOS", android: "安卓", ohos: "鸿蒙" }}
        onChoose={(platform) => restartWith({ platform })}
      />
      <Choice
        name="宽度"
        value={options.frameWidth}
        choices={{ 360: "360", 390: "390", 800: "800" }}
        onChoose={(width) => restartWith({ frameWidth: Number(width) })}
      />
      <Entry
        name="宿主版本"
        start={options.appVersion}
        action="应用"
        onEnter={(appVersion) => restartWith({ appVersion })}
      />
      <div className="buttons">
        <button type="button" onClick={() => page.restart()}>
          重新启动
        </button>
        <button type="button" className="danger" onClick={wipe}>
          清除数据
        </button>
      </div>
    </section>
  );
}

function Permissions() {
  // React doesn't notice changes in `options`, so a copy in the state keeps the lists up to date.
  const [permissions, setPermissions] = useState(options.permissions);
  const row = (type: string, name: string) => (
    <label>
      <span>{name}</span>
      <select
        value={permissions[type] ?? ""}
        onChange={({ target }) => {
          // The empty choice becomes `undefined`, which leaves the answer to the browser. "0" is a
          // non-empty string and therefore becomes the number 0, a refusal. `undefined` is left
          // out of the stored JSON, which means the same after a reload.
          const changed = { ...permissions, [type]: target.value ? Number(target.value) : undefined };
          // `changeOptions` replaces the whole record, so it has to contain the other permissions
          // too.
          changeOptions({ permissions: changed });
          setPermissions(changed);
        }}
      >
        <option value="">由浏览器决定</option>
        <option value="1">允许</option>
        <option value="0">拒绝</option>
        <option value="4">拒绝且不再询问</option>
        <option value="2">系统限制</option>
        <option value="3">尚未询问</option>
      </select>
    </label>
  );
  return (
    <section>
      <h2>权限</h2>
      {row("notification", "通知")}
      {row("microphone", "麦克风")}
    </section>
  );
}

/**
 * The external link is sent as the same `ThirdCall` event that `thirdCall.register` sends for an
 * `action` in the page's address, so links can be tried without reloading.
 */
function Events() {
  const fire = (name: string, event: string, payload?: unknown) => (
    <button type="button" onClick={() => emitHostEvent(event, payload)}>
      {name}
    </button>
  );
  return (
    <section>
      <h2>事件</h2>
      <div className="buttons">
        {fire("进入后台", "appEnterBackground")}
        {fire("回到前台", "appEnterForeground")}
        {fire("键盘弹出", "keyboardVisibleChanged", { visible: true, keyboardHeight: KEYBOARD_HEIGHT })}
        {fire("键盘收起", "keyboardVisibleChanged", { visible: false, keyboardHeight: 0 })}
      </div>
      <Entry
        name="外部链接"
        start="kiv://charge/tab"
        action="打开"
        onEnter={(action) => emitHostEvent("ThirdCall", { action })}
      />
    </section>
  );
}

function Reports() {
  return (
    <section>
      <h2>提示与错误</h2>
      <Entries journal={notices} text={(notice) => notice} />
      <Entries journal={crashes} text={({ tag, detail }) => `${tag}：${detail}`} />
    </section>
  );
}

function Entries<T>({ journal, text }: { journal: Journal<T>; text: (entry: T) => string }) {
  // React compares the arrays by identity: a journal must give a new array after each addition and
  // the same one in between, or the list would miss entries or be drawn endlessly. `subscribe` is
  // passed on its own, so it has to work without `this`.
  const entries = useSyncExternalStore(journal.subscribe, () => journal.entries);
  return (
    <ol>
      {entries.map(({ id, time, entry }) => (
        <li key={id}>
          <time>{time.toLocaleTimeString("zh-CN", { hour12: false })}</time> {text(entry)}
        </li>
      ))}
    </ol>
  );
}

/**
 * A group of buttons of which one is chosen. Object keys are strings, so `onChoose` gets "360"
 * even where `T` is a number, and the caller converts it. For the same reason, the current value
 * is compared as text.
 */
function Choice<T extends string | number>(props: {
  name: string;
  value: T;
  choices: Record<T, string>;
  onChoose: (value: T) => void;
}) {
  return (
    <div className="choice" role="radiogroup" aria-label={props.name}>
      <span>{props.name}</span>
      {(Object.entries(props.choices) as [T, string][]).map(([value, name]) => (
        <button
          type="button"
          role="radio"
          aria-checked={String(props.value) === String(value)}
          key={value}
          onClick={() => props.onChoose(value)}
        >
          {name}
        </button>
      ))}
    </div>
  );
}

/**
 * A text field with a button. `start` only fills the field at first; a later change of it doesn't
 * replace what is typed. Blank text is ignored, other text is passed on trimmed.
 */
function Entry(props: { name: string; start?: string; action: string; onEnter: (text: string) => void }) {
  const [text, setText] = useState(props.start ?? "");
  return (
    <form
      onSubmit={(event) => {
        // Otherwise the browser would submit the form and load the page anew.
        event.preventDefault();
        if (text.trim()) props.onEnter(text.trim());
      }}
    >
      <label>
        <span>{props.name}</span>
        <input value={text} onChange={({ target }) => setText(target.value)} />
      </label>
      <button type="submit">{props.action}</button>
    </form>
  );
}
