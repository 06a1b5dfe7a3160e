import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';

/** A real server with a folder of its own. It can die and come back, as on a bad day. */
export class AppServer {
  address = '';
  private readonly folder = mkdtempSync(join(tmpdir(), 'norvane-e2e-'));
  private process: ChildProcess | null = null;

  async start() {
    const port = this.address ? new URL(this.address).port : '0';
    const child = spawn(process.execPath, ['--import', 'tsx', 'server/index.ts'], {
      env: { ...process.env, PORT: port, DATA_DIR: this.folder },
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
  }

  /** Ends at once, without a chance to tidy up. */
  async kill() {
    const child = this.process;
    if (!child || child.exitCode !== null) return;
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

  async switch(name: string, on: boolean) {
    const response = await fetch(`${this.address}/local/switches`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ name, on }),
    });
    if (!response.ok) throw new Error(`The server knows no switch ${name}`);
  }

  /** The last code that was sent to an address or a number. */
  async codeFor(target: string): Promise<string> {
    const response = await fetch(`${this.address}/local/outbox`);
    const { messages } = (await response.json()) as { messages: { target: string; code: string }[] };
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

  /** A new account with a name and a password, made by the same road as the app's own. */
  async signUp(name = 'xiaoman', password = 'quiet-pond'): Promise<{ name: string; password: string; token: string }> {
    const response = await fetch(`${this.address}/auth/register`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({
        email: name,
        password,
        displayName: '小满',
        agreedToTerms: true,
        birthYear: 2001,
        birthMonth: 5,
        consentAdult: true,
      }),
    });
    const body = await response.json();
    if (!response.ok) throw new Error(JSON.stringify(body));
    return { name, password, token: body.token };
  }
}
