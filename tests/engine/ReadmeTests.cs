using Xunit;

namespace Nexo.Tests;

/// <summary>The examples of the engine's README, word for word.</summary>
public sealed class ReadmeTests
{
    [Fact]
    public void ACowGivesMilkUntilItIsTaken()
    {
        using var host = new HeadlessHost();
        var cow = WorldObject.Sprite("animals/cow").At(0, -3).With<Cow>().Wake().Get<Cow>()!;
        var menu = Templates.Instantiate(MilkMenu.Build, Ui.Canvas("interface").Wake()).Get<MilkMenu>()!;
        menu.Watch(cow);

        host.Run(35);
        Assert.Equal("3 bottles", menu.Count.Text);

        host.Tap(menu.Take.Object);
        Assert.Equal(0, cow.Bottles);
    }

    [Fact]
    public void AVisitorIsServedWhileTheFarmWaits()
    {
        using var host = new HeadlessHost();
        var cow = WorldObject.Sprite("animals/cow").With<Cow>().Wake().Get<Cow>()!;
        UiBuilder? welcome = null;
        Overlay.Show(overlay => welcome = Ui.Text("Welcome!", new TextStyle(90, Color.White)).OnClick(() => overlay.Close(() => cow.Bottles = 5)));

        host.Run(60);
        Assert.Equal(0, cow.Bottles);

        host.Tap(welcome!);
        Assert.Equal(5, cow.Bottles);
    }

    [Fact]
    public void TheReadmeShowsTheseVeryExamples() => Assert.Empty(ReadmeExamples.Missing("../../engine/README.md"));

    /// <summary>Gives a bottle of milk every ten seconds.</summary>
    public sealed class Cow : Component
    {
        private float _seconds;

        public event Action<int>? BottlesChanged;

        public int Bottles
        {
            get;
            set
            {
                field = value;
                BottlesChanged?.Invoke(value);
            }
        }

        protected override void OnUpdate()
        {
            _seconds += Time.DeltaTime;
            if (_seconds >= 10)
            {
                _seconds -= 10;
                Bottles++;
            }
        }
    }

    /// <summary>Shows how much milk a cow has given, and takes it.</summary>
    public sealed class MilkMenu : Component
    {
        private static readonly BoxStyle Paper = new("ui/panel") { Padding = 60 };
        private static readonly BoxStyle Green = new("ui/button-green") { Padding = new Insets(40, 28) };
        private static readonly TextStyle Brown = new(60, Color.Parse("#6b4423"));

        public Label Count = null!;
        public Button Take = null!;

        public static SceneObject Build()
        {
            var menu = new MilkMenu();
            return Ui.Box("Milk", Paper).Top(300).Column(gap: 40).With<PopIn>().With(menu).Children(
                Ui.Text("No milk yet", Brown).Out(out menu.Count),
                Ui.Button("Take it", Green).Out(out menu.Take));
        }

        public void Watch(Cow cow)
        {
            cow.BottlesChanged += bottles => Count.Text = $"{bottles} bottles";
            Take.Clicked += () => cow.Bottles = 0;
        }
    }
}
