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
        overlay.Close(() => _seen.Add("close callback"));
        overlay.Close(() => _seen.Add("second close callback"));
        Expect("overlay destroyed", "game pause False", "game focus True");

        _host.RunFrames();
        Expect("posted meanwhile", "close callback", "game update");
    }

    [Fact]
    public void AllOfTheGameStandsStillAndGoesOnWhereItWas()
    {
        var farm = SceneObject.Create("farm").Add<Receiver>();
        farm.Messages = _seen;
        Time.TimeScale = 0.5f;
        Tweens.MoveX(farm.Object, 8, 4).OnComplete(() => _seen.Add("tween"));
        Routines.Start(Steps());
        _ = Answer();
        HostInput.KeyPressed += key => _seen.Add($"game {key}");
        Touch.FingerDown += _ => _seen.Add("game touched");
        var overlay = Overlay.Show(static _ => Ui.Box("empty"));
        _host.RunFrames(2);
        var pausedTime = _host.FrameDuration * 0.5;
        var pausedX = farm.Object.Position.X;

        NativeMessages.Send("farm", "message", "");
        HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Enter));
        _host.Tap(Middle);
        _host.Run(60);
        Expect();
        Assert.Equal(pausedX, farm.Object.Position.X);

        overlay.Close();
        Assert.Equal(pausedTime, Time.GameTime, 3);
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
        Expect("Enter at 1.125", "tween at 2", "delay at 3 on True", "routine at 4");

        IEnumerator Steps()
        {
            yield return Wait.Seconds(4);
            _seen.Add($"routine at {Time.GameTime}");
        }

        async Task Answer()
        {
            await Task.Delay(TimeSpan.FromSeconds(3), Clock.Source);
            _seen.Add($"delay at {Time.GameTime} on {MainThread.IsCurrent}");
        }
    }

    [Fact]
    public void AnAnswerFromAServerReachesTheOverlayAtOnceAndTheGameLater()
    {
        var serverDelay = new TaskCompletionSource();
        WebGateway.Handler = new Server(serverDelay.Task);
        Routines.Start(Ask("game"));
        var overlay = Overlay.Show(_ =>
        {
            Routines.Start(Ask("overlay"));
            return Ui.Box("empty");
        });
        _host.RunFrames(2);
        serverDelay.SetResult();
        WaitFor("overlay");
        _host.RunFrames(5);
        Expect("overlay");

        overlay.Close();
        WaitFor("game");

        IEnumerator Ask(string sender)
        {
            using var request = new WebRequest("GET", "https://farm.test/");
            request.Send();
            yield return request;
            _seen.Add(sender);
        }

        void WaitFor(string sender)
        {
            var hasResponse = SpinWait.SpinUntil(
                () =>
                {
                    _host.RunFrames();
                    return _seen.Contains(sender);
                },
                TimeSpan.FromSeconds(20));
            Assert.True(hasResponse);
        }
    }

    [Fact]
    public void WhatAClosedOverlayStillWaitsForEndsInTheGame()
    {
        var early = new TaskCompletionSource();
        var late = new TaskCompletionSource();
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

        async Task Wait(Task task, string name)
        {
            await task;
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
        var opener = Area(Blue, 400).OnClick(() =>
        {
            _seen.Add("opened");
            Overlay.Show(overlay => Area(Color.White, 400).OnClick(() => overlay.Close(() => _seen.Add("closed"))));
        });
        Templates.Instantiate(() => opener, Ui.Canvas("farm").AddToScene());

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
        Overlay.Show(overlay => Witness("overlay", () => overlay.Close(() => _seen.Add("close callback"))));
        _host.RunFrames(2);
        _seen.Clear();

        GameLoop.Quit();
        Expect("overlay focus False", "overlay pause True", "overlay quit", "overlay destroyed", "game quit", "game destroyed");
    }

    [Fact]
    public void OneOverlayMayLieOverAnotherAndEachAnswersWhoAsked()
    {
        Overlay? dialog = null;
        var shop = Overlay.Show(_ =>
        {
            dialog = Overlay.Show(_ => Witness("dialog"));
            return Witness("shop");
        });
        _host.RunFrames(3);
        Expect("shop start", "shop update", "shop focus False", "shop pause True", "dialog start", "dialog update");

        dialog!.Close(() => _seen.Add("dialog closed"));
        _host.RunFrames();
        shop.Close(() => _seen.Add("shop closed"));
        _host.RunFrames();
        Expect("dialog destroyed", "shop pause False", "shop focus True", "dialog closed", "shop update", "shop destroyed", "shop closed");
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

    /// <summary>Creates an object that continuously plays samples of the given value.</summary>
    private static UiBuilder Speaker(string name, float level)
    {
        var clip = AudioClip.FromSamples(name, [.. Enumerable.Repeat(level, 4800)]);
        return Ui.Box(name)
            .With<AudioSource>(source =>
            {
                source.Clip = clip;
                source.IsLooping = true;
            })
            .With<PlaysAtOnce>();
    }

    /// <summary>Mixes a tenth of a second of sound and returns its last sample.</summary>
    private static float Listen()
    {
        var samples = new float[9600];
        AudioMixer.Fill(samples);
        return samples[^1];
    }

    /// <summary>Creates an object that adds its lifecycle events to the list of events.</summary>
    private SceneObject Witness(string name, Action? onDestroyed = null)
    {
        var result = SceneObject.Create(name);
        result.Add(new Witnessing(lifecycleEvent => _seen.Add($"{name} {lifecycleEvent}"), onDestroyed));
        return result;
    }

    /// <summary>Returns the colours of these pixels in the middle row of the screen.</summary>
    private Color[] Seen(params float[] columns)
    {
        var image = _host.RenderImage();
        return [.. columns.Select(x => image.GetPixel((int)x, 960))];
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

    /// <summary>Responds to requests when the given task has completed.</summary>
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
