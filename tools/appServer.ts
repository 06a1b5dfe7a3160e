import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';

export type Person = { id: string; token: string };

/** What every way of registering asks for. */
const profile = { displayName: '小满', agreedToTerms: true, birthYear: 2001, birthMonth: 5, consentAdult: true };

/** A real server with a folder of its own. It can die and come back, as on a bad day. */
export class AppServer {
  address = '';
  private readonly folder = mkdtempSync(join(tmpdir(), 'norvane-e2e-'));
  private process: ChildProcess | null = null;
  /** How far its clock is before the real time. */
  ahead = 0;
  private people = 0;
  private myself: Promise<Person> | null = null;

  /** `webDir` holds the build of the app that it hands out. */
  constructor(private readonly webDir = 'dist/web') {}

  /** `settings` are those of the environment, such as a model. */
  async start(settings: Record<string, string> = {}) {
    const port = this.address ? new URL(this.address).port : '0';
    const child = spawn(process.execPath, ['--import', 'tsx', 'server/index.ts'], {
      env: {
        ...process.env,
        ...settings,
        PORT: port,
        DATA_DIR: this.folder,
        WEB_DIR: this.webDir,
        CHEAP_PASSWORDS: '1',
      },
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    this.process = child;
    this.address = await new Promise<string>((resolve, reject) => {
      let output = '';
      child.stdout?.on('data', (data) => {
        output += data;
        const address = /https?:\/\/[\d.]+:\d+/u.exec(output)?.[0];
        if (address) resolve(address);
      });
      child.once('exit', (code) => reject(new Error(`The server ended with ${code}: ${output}`)));
    });
    if (this.ahead !== 0) await this.advance(0);
  }

  /** Ends at once, without a chance to tidy up. */
  async kill() {
    const child = this.process;
    if (!child || child.exitCode !== null || child.signalCode !== null) return;
    const gone = new Promise((resolve) => child.once('exit', resolve));
    child.kill('SIGKILL');
    await gone;
  }

  /** Goes on to take requests but answers none, until it is thawed. */
  freeze() {
    this.process?.kill('SIGSTOP');
  }

  thaw() {
    this.process?.kill('SIGCONT');
  }

  async remove() {
    await this.kill();
    rmSync(this.folder, { recursive: true, force: true });
  }

  /** Calls the API, as a person or as nobody. */
  // biome-ignore lint/suspicious/noExplicitAny: a journey knows what it asks for
  async call(method: string, path: string, body?: unknown, person?: { token: string }): Promise<any> {
    const response = await fetch(this.address + path, {
      method,
      headers: {
        ...(body !== undefined && { 'Content-Type': 'application/json' }),
        ...(person && { Authorization: `Bearer ${person.token}` }),
      },
      body: JSON.stringify(body),
    });
    const text = await response.text();
    if (!response.ok) throw new Error(`${method} ${path}: ${response.status} ${text}`);
    return text ? JSON.parse(text) : undefined;
  }

  async switch(name: string, on: boolean) {
    await this.call('POST', '/local/switches', { name, on });
  }

  /** Moves the server's clock, which runs on from there. */
  async setClock(time: string | number | Date) {
    this.ahead = new Date(time).getTime() - Date.now();
    await this.advance(0);
  }

  async advance(ms: number) {
    this.ahead += ms;
    await this.call('POST', '/local/clock', { now: this.now() });
  }

  now() {
    return Date.now() + this.ahead;
  }

  /** The last code that was sent to an address or a number. */
  async codeFor(target: string): Promise<string> {
    const { messages } = (await this.call('GET', '/local/outbox')) as { messages: { target: string; code: string }[] };
    const message = messages.find((sent) => sent.target === target);
    if (!message) throw new Error(`No code was sent to ${target}`);
    return message.code;
  }

  /** Changes records behind the server's back, to bring about what no screen can. */
  edit(sql: string) {
    const database = new Database(join(this.folder, 'norvane.sqlite'));
    database.exec(sql);
    database.close();
  }

  /** Whether any of its files still holds a text, as a deleted record can. */
  holds(text: string): boolean {
    return readdirSync(this.folder).some((name) => readFileSync(join(this.folder, name)).includes(text));
  }

  /** Someone who has just come in by phone and has nothing left to prove. */
  async newPerson(displayName = profile.displayName): Promise<Person & { phone: string }> {
    const phone = String(13_700_000_000 + ++this.people);
    await this.call('POST', '/auth/sms/request', { phone });
    const code = await this.codeFor(phone);
    const { registrationToken } = await this.call('POST', '/auth/sms/verify', { phone, code });
    const sent = { ...profile, displayName, registrationToken };
    const { token, user } = await this.call('POST', '/auth/sms/register', sent);
    return { id: user.id, token, phone };
  }

  /** The one person of a journey that needs no other. */
  me(): Promise<Person> {
    this.myself ??= this.newPerson();
    return this.myself;
  }

  /** A new account with a name and a password, which still lacks a contact. */
  async signUp(name = 'xiaoman', password = 'quiet-pond'): Promise<{ name: string; password: string; token: string }> {
    const { token } = await this.call('POST', '/auth/register', { ...profile, email: name, password });
    return { name, password, token };
  }
}
