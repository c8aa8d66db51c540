/*
 * Plays a small milk game, a cow and its menu, in a headless host and checks what the player would
 * see. Time comes from the host: Cow adds it up in its update and raises BottlesChanged, MilkMenu
 * turns that event into label text, and the Collect button writes 0 back to the cow. The second
 * test covers the cow with an overlay in its place.
 */
using Xunit;

namespace Nexo.Tests;

/// <summary>Tests the examples in the engine's README, which must be identical to the code here.</summary>
public sealed class ReadmeTests
{
    [Fact]
    public void ACowProducesMilkThatThePlayerCollects()
    {
        using var host = new HeadlessHost();
        var cow = WorldObject.Sprite("animals/cow-3").At(0, -3).With<Cow>().AddToScene().Get<Cow>()!;
        var menu = Templates.Instantiate(MilkMenu.Build, Ui.Canvas("interface").AddToScene()).Get<MilkMenu>()!;
        menu.ShowCow(cow);

        // At one bottle per 10 seconds, 35 seconds give 3 bottles and leave about 5 seconds
        // towards the next one.
        host.Run(35);
        Assert.Equal("3 bottles", menu.CountLabel.Text);

        host.Tap(menu.CollectButton.Object);
        Assert.Equal(0, cow.Bottles);
    }

    [Fact]
    public void AnOverlayPausesTheGame()
    {
        using var host = new HeadlessHost();
        var cow = WorldObject.Sprite("animals/cow-3").With<Cow>().AddToScene().Get<Cow>()!;
        UiBuilder? welcome = null;
        Overlay.Show(overlay =>
        {
            welcome = Ui.Text("Welcome!", new TextStyle(90, Color.White)).OnClick(() => overlay.Close(onClosed: () => cow.Bottles = 5));
            return welcome;
        });

        // A running cow would have 6 bottles after 60 seconds, so a count of 0 shows that the
        // overlay stopped it.
        host.Run(60);
        Assert.Equal(0, cow.Bottles);

        host.Tap(welcome!);
        Assert.Equal(5, cow.Bottles);
    }

    [Fact]
    public void TheReadmeContainsTheseExamples() => Assert.Empty(ReadmeExamples.FindMissing("../../engine/README.md"));

    /// <summary>Produces a bottle of milk every ten seconds.</summary>
    public sealed class Cow : Component
    {
        private float _seconds;

        public event Action<int>? BottlesChanged;

        public int Bottles
        {
            get;
            // Every assignment raises the event, even if the value stays the same.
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
                // Subtracting keeps the time beyond 10 seconds for the next bottle; a reset to 0
                // would lose it.
                _seconds -= 10;
                Bottles++;
            }
        }
    }

    /// <summary>Shows how many bottles of milk a cow has produced, and lets the player collect them.</summary>
    public sealed class MilkMenu : Component
    {
        private static readonly BoxStyle Panel = new("ui/panel") { Padding = 60 };
        private static readonly BoxStyle GreenButton = new("ui/button-green") { Padding = new Insets(40, 28) };
        private static readonly TextStyle BrownText = new(60, Color.Parse("#6b4423"));

        public Label CountLabel = null!;
        public Button CollectButton = null!;

        public static SceneObject Build()
        {
            // The component comes first because StoreIn writes into its fields while the children
            // are built.
            var menu = new MilkMenu();
            return Ui.Box("Milk", Panel).Top(300).Column(gap: 40).With<PopIn>().With(menu).Children(
                Ui.Text("No milk yet", BrownText).StoreIn(out menu.CountLabel),
                Ui.Button("Collect", GreenButton).StoreIn(out menu.CollectButton));
        }

        /// <summary>
        /// The label keeps its first text until the count next changes, because the current count
        /// is not read here. Handlers add up if this is called again.
        /// </summary>
        public void ShowCow(Cow cow)
        {
            cow.BottlesChanged += bottles => CountLabel.Text = $"{bottles} bottles";
            CollectButton.Clicked += () => cow.Bottles = 0;
        }
    }
}
