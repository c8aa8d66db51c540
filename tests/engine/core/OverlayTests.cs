using System.Collections;
using System.Numerics;
using Xunit;

namespace Nexo.Tests;

public sealed class OverlayTests : IDisposable
{
    private static readonly Vector2 Middle = new(540, 960);
    private static readonly Vector2 Corner = new(100, 100);
    private static readonly Color Red = new(1, 0, 0);
    private static readonly Color Blue = new(0, 0, 1);
    private readonly List<string> _seen = [];
    private readonly HeadlessHost _host = new() { FrameDuration = 0.125 };

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheGameGetsWhatWasPostedThenPausesAndHearsTheAnswerAfterItsResume()
    {
        Witness("game");
        _host.RunFrames();
        _seen.Clear();

        MainThread.Post(() => _seen.Add("posted before"));
        var overlay = Overlay.Show(_ => Witness("overlay"));
        _host.RunFrames();
        Expect("posted before", "game update");

        _host.RunFrames();
        Expect("game focus False", "game pause True", "overlay start", "overlay update");

        MainThread.Post(() => _seen.Add("posted meanwhile"));
        overlay.Close(() => _seen.Add("answer"));
        overlay.Close(() => _seen.Add("second answer"));
        Expect("overlay destroyed", "game pause False", "game focus True");

        _host.RunFrames();
        Expect("posted meanwhile", "answer", "game update");
    }

    [Fact]
    public void AllOfTheGameStandsStillAndGoesOnWhereItWas()
    {
        var thing = SceneObject.Create("thing").Add<Receiver>();
        thing.Messages = _seen;
        Time.TimeScale = 0.5f;
        Tweens.MoveX(thing.Object, 8, 4).OnComplete(() => _seen.Add("tween"));
        Routines.Start(Steps());
        _ = Answer();
        HostInput.KeyPressed += key => _seen.Add($"game {key}");
        Touch.FingerDown += _ => _seen.Add("game touched");
        var overlay = Overlay.Show(static _ => Ui.Box("empty"));
        _host.RunFrames(2);
        var (time, x) = (_host.FrameDuration * 0.5, thing.Object.Position.X);

        NativeMessages.Send("thing", "message", "");
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        _host.Tap(Middle);
        _host.Run(60);
        Expect();
        Assert.Equal(x, thing.Object.Position.X);

        overlay.Close();
        Assert.Equal(time, Time.GameTime, 3);
        _host.Run(8);
        Expect("message", "awaited", "routine", "tween");

        IEnumerator Steps()
        {
            yield return Wait.Seconds(3);
            _seen.Add("routine");
        }

        async Task Answer()
        {
            await Task.Delay(TimeSpan.FromSeconds(1), Clock.Source);
            _seen.Add("awaited");
        }
    }

    [Fact]
    public void TheOverlayHasATimeTouchesKeysAndWaitingOfItsOwn()
    {
        Time.TimeScale = 0;
        _host.Run(10);
        Overlay.Show(overlay =>
        {
            HostInput.KeyPressed += key => _seen.Add($"{key} at {Time.GameTime}");
            Tweens.CallAfter(2, () => _seen.Add($"tween at {Time.GameTime}"));
            Routines.Start(Steps());
            _ = Answer();
            return Ui.Box("empty");
        });
        _host.RunFrames();
        _host.Run(1);
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        _host.Run(4);
        Expect("Enter at 1.125", "tween at 2", "answer at 3 on True", "routine at 4");

        IEnumerator Steps()
        {
            yield return Wait.Seconds(4);
            _seen.Add($"routine at {Time.GameTime}");
        }

        async Task Answer()
        {
            await Task.Delay(TimeSpan.FromSeconds(3), Clock.Source);
            _seen.Add($"answer at {Time.GameTime} on {MainThread.IsCurrent}");
        }
    }

    [Fact]
    public void AnAnswerFromAServerReachesTheOverlayAtOnceAndTheGameLater()
    {
        var door = new TaskCompletionSource();
        WebGateway.Handler = new Server(door.Task);
        Routines.Start(Ask("game"));
        var overlay = Overlay.Show(_ =>
        {
            Routines.Start(Ask("page"));
            return Ui.Box("empty");
        });
        _host.RunFrames(2);
        door.SetResult();
        WaitFor("page");
        _host.RunFrames(5);
        Expect("page");

        overlay.Close();
        WaitFor("game");

        IEnumerator Ask(string who)
        {
            using var request = new WebRequest("GET", "https://farm.test/");
            request.Send();
            yield return request;
            _seen.Add(who);
        }

        void WaitFor(string who) => Assert.True(SpinWait.SpinUntil(
            () =>
            {
                _host.RunFrames();
                return _seen.Contains(who);
            },
            TimeSpan.FromSeconds(20)));
    }

    [Fact]
    public void WhatAClosedOverlayStillWaitsForEndsInTheGame()
    {
        var (early, late) = (new TaskCompletionSource(), new TaskCompletionSource());
        var overlay = Overlay.Show(overlay =>
        {
            _ = Wait(early.Task, "early");
            _ = Wait(late.Task, "late");
            return Ui.Box("empty");
        });
        _host.RunFrames(2);
        OnAnotherThread(early.SetResult);
        overlay.Close();
        OnAnotherThread(late.SetResult);
        _host.RunFrames();
        Expect("early", "late");

        async Task Wait(Task answer, string name)
        {
            await answer;
            _seen.Add(name);
        }
    }

    [Fact]
    public void IsTappedAndSeenOverTheLastPictureOfTheGame()
    {
        Camera.Main.Background = Red;
        var farm = Area(Blue, 400);
        Templates.Instantiate(() => farm, Ui.Canvas("farm").AddToScene());
        UiBuilder? button = null;
        Overlay.Show(overlay => button = Area(Color.White, 100).OnClick(() => overlay.Close(() => farm.Tint(Color.Black))));
        _host.RunFrames(2);

        Assert.Equal([Color.White, Blue, Red], Seen(540, 620, Corner.X));
        _host.RunFrames(2);
        Assert.Equal([Color.White, Blue, Red], Seen(540, 620, Corner.X));
        Assert.Equal(Blue, _host.RenderImage(540, 960).GetPixel(310, 480));

        _host.Tap(button!);
        Assert.Equal([Color.Black, Color.Black, Red], Seen(540, 620, Corner.X));
    }

    [Fact]
    public void OnlyTheSecondHalfOfADoubleClickIsLostWhenAnOverlayComesOrGoes()
    {
        _host.FrameDuration = 1 / 60.0;
        Templates.Instantiate(() => Area(Blue, 400).OnClick(() =>
        {
            _seen.Add("opened");
            Overlay.Show(overlay => Area(Color.White, 400).OnClick(() => overlay.Close(() => _seen.Add("closed"))));
        }), Ui.Canvas("farm").AddToScene());

        for (var i = 0; i < 2; i++)
        {
            _host.Run(10);
            _host.Tap(Middle);
            _host.Tap(Middle);
            Expect("opened");

            _host.Run(10);
            _host.Tap(Middle);
            _host.Tap(Middle);
            Expect("closed");
        }
    }

    [Fact]
    public void AWindowThatGoesAwayStopsTheOverlayAndTheGameResumesOnce()
    {
        Witness("game");
        var overlay = Overlay.Show(_ => Witness("overlay"));
        _host.RunFrames(2);
        _seen.Clear();

        _host.PauseFor(TimeSpan.FromMinutes(1));
        Expect("overlay focus False", "overlay pause True", "overlay pause False", "overlay focus True");

        GameLoop.Pause();
        _host.RunFrames(5);
        overlay.Close();
        Expect("overlay focus False", "overlay pause True", "overlay destroyed");

        GameLoop.Resume();
        Expect("game pause False", "game focus True");
    }

    [Fact]
    public void TheFocusAloneIsNoPauseAndComesBackWhereItWentLast()
    {
        Witness("game");
        var overlay = Overlay.Show(_ => Witness("overlay"));
        _host.RunFrames(2);
        _seen.Clear();

        GameLoop.SetFocus(false);
        _host.RunFrames();
        overlay.Close();
        Expect("overlay focus False", "overlay update", "overlay destroyed", "game pause False", "game focus False");

        GameLoop.SetFocus(true);
        Expect("game focus True");

        GameLoop.Pause();
        GameLoop.SetFocus(false);
        GameLoop.SetFocus(true);
        Expect("game focus False", "game pause True");
    }

    [Fact]
    public void WhoQuitsHasAnsweredNothing()
    {
        Witness("game");
        Overlay.Show(overlay => Witness("overlay", () => overlay.Close(() => _seen.Add("answer"))));
        _host.RunFrames(2);
        _seen.Clear();

        GameLoop.Quit();
        Expect("overlay focus False", "overlay pause True", "overlay quit", "overlay destroyed", "game quit", "game destroyed");
    }

    [Fact]
    public void OneOverlayMayLieOverAnotherAndEachAnswersWhoAsked()
    {
        Overlay? page = null;
        var shop = Overlay.Show(_ =>
        {
            page = Overlay.Show(_ => Witness("page"));
            return Witness("shop");
        });
        _host.RunFrames(3);
        Expect("shop start", "shop update", "shop focus False", "shop pause True", "page start", "page update");

        page!.Close(() => _seen.Add("read"));
        _host.RunFrames();
        shop.Close(() => _seen.Add("bought"));
        _host.RunFrames();
        Expect("page destroyed", "shop pause False", "shop focus True", "read", "shop update", "shop destroyed", "bought");
    }

    [Fact]
    public void AnOverlayThatHasNothingToShowGoesAtOnceAndLeavesNothingBehind()
    {
        Overlay.Show(static _ => throw new InvalidOperationException("no picture"));
        Overlay.Show(overlay =>
        {
            overlay.Close();
            return Witness("overlay");
        });
        _host.RunFrames(2);
        Assert.False(GameLoop.IsPaused);
        Assert.Null(SceneObject.Find("overlay"));
    }

    [Fact]
    public void TheSoundsOfTheGameWaitWhileThoseOfTheOverlayAreHeard()
    {
        Speaker("farm", 0.5f).AddToScene();
        Listen();
        var overlay = Overlay.Show(static _ => Speaker("advertisement", 0.25f));
        _host.RunFrames(2);
        Listen();
        Assert.Equal(0.25f, Listen());

        GameLoop.Pause();
        Listen();
        Assert.Equal(0, Listen());

        GameLoop.Resume();
        overlay.Close();
        Listen();
        Assert.Equal(0.5f, Listen());
    }

    private static void OnAnotherThread(Action action)
    {
        var thread = new Thread(() => action());
        thread.Start();
        thread.Join();
    }

    private static UiBuilder Area(Color color, float size) => Ui.Box("area", new BoxStyle("")).Tint(color).Size(size, size);

    private static UiBuilder Speaker(string name, float level) =>
        Ui.Box(name).With<AudioSource>(source => (source.Clip, source.IsLooping) = (AudioClip.FromSamples(name, [.. Enumerable.Repeat(level, 4800)]), true)).With<PlaysAtOnce>();

    /// <summary>The last sample of a tenth of a second.</summary>
    private static float Listen()
    {
        var samples = new float[9600];
        AudioMixer.Fill(samples);
        return samples[^1];
    }

    private SceneObject Witness(string name, Action? onDestroyed = null)
    {
        var witness = SceneObject.Create(name);
        witness.Add(new Witnessing(what => _seen.Add($"{name} {what}"), onDestroyed));
        return witness;
    }

    private Color[] Seen(params float[] columns)
    {
        var picture = _host.RenderImage();
        return [.. columns.Select(x => picture.GetPixel((int)x, 960))];
    }

    private void Expect(params string[] events)
    {
        Assert.Equal(events, _seen);
        _seen.Clear();
    }

    private sealed class Witnessing(Action<string> report, Action? onDestroyed) : Component
    {
        protected override void OnStart() => report("start");

        protected override void OnUpdate() => report("update");

        protected override void OnPause(bool paused) => report($"pause {paused}");

        protected override void OnFocus(bool focused) => report($"focus {focused}");

        protected override void OnQuit() => report("quit");

        protected override void OnDestroyed()
        {
            report("destroyed");
            onDestroyed?.Invoke();
        }
    }

    private sealed class Server(Task open) : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            await open;
            return new HttpResponseMessage();
        }
    }

    private sealed class Receiver : Component, INativeMessageReceiver
    {
        public List<string> Messages { get; set; } = [];

        public bool TryHandleMessage(string method, string text)
        {
            Messages.Add(method);
            return true;
        }
    }

    private sealed class PlaysAtOnce : Component
    {
        protected override void OnEnabled() => Object.Get<AudioSource>()!.Play();
    }
}
