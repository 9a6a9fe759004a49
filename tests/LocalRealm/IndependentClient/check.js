import { Client } from "@heroiclabs/nakama-js";
import assert from "node:assert/strict";
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { createInterface } from "node:readline";
import WebSocket from "ws";

globalThis.WebSocket = WebSocket;
globalThis.window = globalThis; // the client is written for browsers, and sets its timers there

const folder = mkdtempSync(`${tmpdir()}/realm-`);
const realm = spawn(process.env.REALM, ["--port", "0", "--database", `${folder}/realm.sqlite`], {
    stdio: ["ignore", "pipe", "inherit"],
});
const realmExit = once(realm, "exit");

// The realm writes to its folder as it stops, so the folder goes last.
async function finish(error) {
    if (error)
        console.error(error);
    realm.kill();
    const [realmStatus] = await realmExit.catch(() => []);
    rmSync(folder, { recursive: true });
    process.exit(error || realmStatus !== 0 ? 1 : 0); // the sockets would keep it waiting
}
process.on("uncaughtException", finish);
process.on("SIGTERM", () => finish(new Error("Stopped before the end")));

const [greeting] = await once(createInterface(realm.stdout), "line");
const signIn = await (await fetch(`${greeting.split(" ").at(-1)}?build=1`)).json();
const meta = new URL(signIn.metaServerIP);

const client = new Client(signIn.serverKey, meta.hostname, meta.port, false);

async function connect(deviceId) {
    const session = await client.authenticateDevice(deviceId, true);
    const socket = client.createSocket(false);
    await socket.connect(session, false);
    return { session, socket };
}

async function call(socket, name, rpcId, parameters) {
    const reply = await socket.rpc(name, JSON.stringify({ rpcId, data: JSON.stringify(parameters) }));
    return JSON.parse(reply.payload);
}

async function check(claim, body) {
    await body();
    console.log(`ok: ${claim}`);
}

const settings = [{ key: "language", value: "Grüße \"✓\"" }];
const documentOf = (session) => ({ object_ids: [{ collection: "user_models", key: "settings", user_id: session.user_id }] });

await check("a device signs in, and is known the second time", async () => {
    const first = await client.authenticateDevice("device-of-the-first-test", true);
    const second = await client.authenticateDevice("device-of-the-first-test", false);
    assert.deepEqual([first.created, second.created], [true, false]);
    assert.equal(second.user_id, first.user_id);
    assert.ok(first.username && !first.isexpired(Date.now() / 1000));
    await assert.rejects(client.authenticateDevice("device-that-is-unknown", false), { status: 404 });
    const stranger = new Client("wrong key", meta.hostname, meta.port, false);
    await assert.rejects(stranger.authenticateDevice("device-of-the-first-test"), { status: 401 });
});

await check("calls are answered on the socket", async () => {
    const { socket } = await connect("device-of-the-second-test");
    const reply = await call(socket, "get_time", 500001, {});
    assert.ok(Math.abs(reply.customData.time - Date.now() / 1000) < 60);
    assert.equal(reply.diff.context.rpcId, 1);
    await assert.rejects(socket.rpc("no_such_call", "{}"), { code: 6 });
    assert.ok((await socket.send({ ping: {} })).pong);
});

await check("a change reaches the player's other socket as a notification, and storage for that player alone", async () => {
    const { session, socket } = await connect("device-of-the-third-test");
    const { socket: listener } = await connect("device-of-the-third-test");
    const notification = new Promise((resolve) => (listener.onnotification = resolve));
    await call(socket, "settings_update", 1, { settings });
    assert.deepEqual((await notification).content.diff.settings, settings);

    const { objects } = await client.readStorageObjects(session, documentOf(session));
    assert.deepEqual(JSON.parse(objects[0].value.data), settings);
    const other = await client.authenticateDevice("device-of-another-player", true);
    assert.deepEqual((await client.readStorageObjects(other, documentOf(session))).objects, []);
});

await finish();
