'use strict';
// Plays a script of tests/scripts in a real browser, pressed by its mouse or finger:
//
//   node web/tests/script.js tests/scripts/tutorial/newcomer_touch.txt [FOLDER for a screenshot of each part]
//
// Run it from the project's root after tools/content and the builds "dev" and "web". It knows the lines `player`, `play`,
// `leave`, `kill`, `include`, `server ...`, `time` and those of the game's console.
const fs = require('fs');
const os = require('os');
const path = require('path');
process.env.QUENNARY_PROGRAMS ??= path.join(__dirname, '../../build/dev');
process.env.QUENNARY_PAGE ??= path.join(__dirname, '../../build/web');
const {openBrowser, patience} = require('./browser');
const {project, startWorld} = require('./world');

const flights = ['follow', 'follow-fire', 'defend', 'hunt'];
/** How long a frame of a flight counts, in the game and on the server. */
const frameSeconds = 0.1;

/** One player at one browser. `page` is there between `play` and `leave`. */
class ScriptPlayer {
  constructor(visitor, world, shots) {
    Object.assign(this, {visitor, world, shots, problems: []});
  }

  async play(file, words = []) {
    for (const written of fs.readFileSync(file, 'utf8').split('\n')) {
      if (!/^\w/.test(written)) continue;
      const line = words.reduce((text, [name, value]) => text.replaceAll(`$${name}`, value), written);
      const began = Date.now();
      await this.perform(line);
      if (this.shots) console.log(`${((Date.now() - began) / 1000).toFixed(1).padStart(6)} s  ${line}`);
    }
    if (this.shots) await this.page?.screenshot({path: path.join(this.shots, `${path.parse(file).name}.png`)});
  }

  async perform(line) {
    const [command, ...words] = line.split(' ');
    const rest = words.join(' ');
    switch (command) {
      case 'include':
        return this.play(`${project}/tests/scripts/${words[0]}`, words.slice(1).map(word => word.split('=')));
      case 'server': return this.world.control(rest.replace(/\bme\b/, this.nick ?? 'me'));
      case 'player': return this.openAs(words);
      case 'time': return this.world.control(line);
      case 'play': return this.open(words);
      case 'leave': case 'kill': return this.page.close();
      case 'shot': return this.page.screenshot({path: path.resolve(this.shots ?? os.tmpdir(), rest)});
      case 'tap': return this.tap(rest);
      case 'type': return this.page.keyboard.type(rest);
      default: return flights.includes(command) ? this.fly(line) : this.console(line);
    }
  }

  /** The server's time keeps step with the frames, so a fight goes the same way however slowly those come. */
  async fly(line) {
    await this.world.control('hold on');
    await this.console(`pace ${frameSeconds}`);
    await this.page.evaluate(() => { window.beforeFrame = playServer; });
    await this.console(line);
    await this.page.evaluate(() => { window.beforeFrame = null; });
    await this.console('pace 0');
    await this.world.control('hold off');
  }

  async open(options) {
    const size = options.includes('--size') ? options[options.indexOf('--size') + 1] : '1024x700';
    const [width, height] = size.split('x').map(Number);
    this.touch = options.includes('--as');
    this.page = await this.visitor.newPage();
    this.page.setDefaultTimeout(patience);
    this.page.on('pageerror', (error) => this.problems.push(String(error)));
    this.page.on('console', (message) => {
      if (message.type() === 'error' || message.text().includes('missing: ')) this.problems.push(message.text());
    });
    await this.page.exposeFunction('playServer', () => this.world.control(`run ${frameSeconds}`));
    await this.page.evaluateOnNewDocument(() => {
      const whenShown = window.requestAnimationFrame.bind(window);
      window.requestAnimationFrame = (frame) => whenShown(async (time) => {
        await window.beforeFrame?.();
        frame(time);
      });
    });
    await this.page.setViewport({width, height, isMobile: this.touch, hasTouch: this.touch});
    await this.page.goto(this.world.address);
  }

  /** With a player made for it, or the one who played before. */
  async openAs([nick, ...words]) {
    const record = {docked: words.includes('docked') ? 1 : 0};
    for (const [, key, value] of words.map((word) => word.match(/^([a-z][\w.]*)=(.*)/)).filter(Boolean)) record[key] = JSON.parse(value);
    const kind = ['tutorial', 'rich', 'bare'].find((one) => words.includes(one)) ?? 'new';
    if (nick !== this.nick) this.password = await this.world.control(`prepare ${nick} ${kind} ${JSON.stringify(record)}`);
    this.nick = nick;
    await this.open(words);
    await this.console(`remember-login ${nick} ${this.password}`);
    await this.console('until startup.step "" 120');
  }

  console(line) { return this.page.evaluate((text) => quennary.console(text), line); }

  /** The game stands still from the frame that found the target until the press is there, or it might have moved on. */
  async tap(target) {
    const place = /^\d+ \d+$/.test(target) ? target : await this.page.evaluate(async (line) => {
      const found = await quennary.console(line);
      const pressed = new Promise((resolve) => { window.goOn = resolve; });
      window.beforeFrame = () => pressed;
      return found;
    }, `place ${target}`);
    const [x, y] = place.split(' ').map(Number);
    const {mouse, touchscreen} = this.page;
    if (this.touch) {
      await touchscreen.touchStart(x, y);
    } else {
      await mouse.move(x, y);
      await mouse.down();
    }
    await this.page.evaluate(() => {
      window.beforeFrame = null;
      window.goOn?.();
    });
    await this.console('say pressed'); // a frame later
    await (this.touch ? touchscreen.touchEnd() : mouse.up());
  }
}

async function main([script, shots = fs.mkdtempSync('/tmp/quennary-shots-')]) {
  const world = await startWorld(`${project}/build/content`);
  const browser = await openBrowser();
  const player = new ScriptPlayer(await browser.createBrowserContext(), world, shots);
  try {
    await player.play(script);
  } catch (error) {
    process.exitCode = 1;
    console.error(error.message);
    await player.page?.screenshot({path: path.join(shots, 'failure.png')});
  } finally {
    await browser.close();
    await world.stop();
  }
  for (const problem of player.problems) console.error(`the page: ${problem}`);
  console.log(`screenshots: ${shots}`);
}

if (require.main === module) main(process.argv.slice(2));
module.exports = {ScriptPlayer};
