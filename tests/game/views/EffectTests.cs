/*
 * Runs a simulated farm for a set time or number of frames, then checks what the visual effects
 * left in the scene, the sound log and the entity pool. Simulated time passes only through the
 * farm's host, so a test starts an effect, advances the host and then asserts. The flight path
 * test needs no frames, because it evaluates the curve directly.
 */
using System.Numerics;
using Nexo;
using Vrelworks.DataBinding.Core;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>Tests the effects that are shown when the player earns something.</summary>
public sealed class EffectTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no case sees the
    /// multiplier, sounds or objects of another.
    /// </summary>
    private readonly RunningFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(0, 0)]
    [InlineData(4, 1)]
    [InlineData(5, 2)]
    [InlineData(500, 10)]
    public void TheNumberOfFlyingCoinsDependsOnTheGold(int gold, int expectedCoinCount)
    {
        // Sounds from the farm's start must not count, because the test infers the number of coins
        // from the number of sounds.
        _farm.Audio.PlayedEffects.Clear();
        AnimationUtils.CreateCoinCollectionAnimation(gold, Vector3.Zero);
        _farm.Host.Run(2);
        Assert.Equal(expectedCoinCount, _farm.Audio.PlayedEffects.Count(static sound => sound == "goldgained"));
        // After two seconds each coin must be inactive again, as the search skips inactive pooled
        // objects.
        Assert.Empty(FindFlyingObjects("Coin"));
    }

    [Fact]
    public void ProductsFlyToTheStorageButtonEvenIfTheCameraMoves()
    {
        // The products fly to the UI element that is registered as the storage button.
        var button = Ui.Box("storage", new BoxStyle("")).Size(160, 160).BottomLeft(20, 20).AddToScene(SceneObject.Find("interface"));
        ContextManager.Inst["ui"]!.SetValue("tutorialref.storageButton", button);
        AnimationUtils.CreateProductCollectionAnimation(_farm[3, 3]!, "wheat", 2);
        _farm.Host.Run(0.2);
        var product = FindFlyingObjects("Fruit")[0];
        Assert.Equal("fruits/wheat", product.GetInChildren<SpriteRenderer>()!.Sprite!.Name);

        // The camera moves in mid-flight. The expected position is computed only after the
        // landing, so it takes this shift into account.
        Camera.Main.Object.Position = new Vector3(2, 0, -10);
        var lastPosition = product.Position;
        while (product.ActiveSelf)
        {
            // Reading the position before each frame keeps the last one at which the product was
            // still active.
            lastPosition = product.Position;
            _farm.Host.RunFrames();
        }

        var buttonCenter = Vector2.Transform(button.Get<UiTransform>()!.Area.Center, button.WorldMatrix);
        Assert.Equal(buttonCenter.X, lastPosition.X, 0.2f);
    }

    /// <summary>There are only effects for the multipliers 2 and 4. Higher multipliers show the latter.</summary>
    [Theory]
    [InlineData(1, "HarvestFX")]
    [InlineData(2, "HarvestFX,x2FX")]
    [InlineData(4, "HarvestFX,x4FX")]
    [InlineData(8, "HarvestFX,x4FX")]
    public void AHarvestShowsItsMultiplier(int multiplier, string expectedEffects)
    {
        _farm.Player.permanentHarvestMultiplier = multiplier;
        _farm.Host.Run(0.5);
        _farm[3, 3]!.crop.data.fruitAmount = 1;
        _farm[3, 3]!.isHarvest = true;
        _farm.Host.RunFrames(3);
        // The query runs only when the names are joined below. Ordinal sorting makes the result
        // independent of the search order and puts "HarvestFX" before "x2FX", since capitals sort
        // first.
        var effectObjects = Scene.FindAll<ParticleSystem>()
            .Select(static particles => particles.Object)
            .Where(static effect => effect.GetEntityLink()?.entity != null);
        Assert.Equal(expectedEffects, string.Join(',', effectObjects.Select(static effect => effect.Name).Order(StringComparer.Ordinal)));

        _farm.Host.Run(3);
        Assert.Equal(0, _farm.Pool.GetGroup(GameMatcher.HarvestParticle).Count);
    }

    [Fact]
    public void AFlightPathCurvesToTheChosenSide()
    {
        const int Left = 0;
        const int Right = 1;
        var start = new Vector3(0, 0, 0);
        var end = new Vector3(0, 4, 0);
        Assert.True(GetMiddle(end, Left).X < -0.5f);
        Assert.True(GetMiddle(end, Right).X > 0.5f);

        // A path that ends at its start has no curve.
        Assert.Equal(start, GetMiddle(start, Right));

        // The middle of a straight path would be (0, 2, 0), so any X other than 0 comes from the
        // curve.
        Vector3 GetMiddle(Vector3 pathEnd, int direction) => AnimationUtils.CreateBezierPath(start, pathEnd, direction).GetPoint(0.5f);
    }

    [Fact]
    public void AFloatingTextRisesAndFadesOut()
    {
        SceneObject.Find("interface")!.Add(new FloatingTextManager { canvasTransform = SceneObject.Find("interface") });
        _farm.Host.RunFrames();

        // An empty text is a mistake in the game, so another text replaces it.
        const int StartY = 100;
        FloatingTextManager.CreateFloatingText("", new Vector3(0, StartY, 0), timeOnScreen: 1);
        var text = SceneObject.Find("tempTextGC")!;
        Assert.Equal("ERROR", text.Get<Label>()!.Text);

        _farm.Host.Run(0.9);
        Assert.InRange(text.LocalPosition.Y, StartY + 40, StartY + 50);
        Assert.InRange(text.Get<Label>()!.Color.A, 0, 0.05f);

        // This makes 1.1 seconds in total, just past the text's time of 1 second.
        _farm.Host.Run(0.2);
        Assert.False(text.IsAlive);
    }

    private static SceneObject[] FindFlyingObjects(string name) =>
        [
            .. Scene.FindAll<PooledObjectMonoExtension>()
                .Where(pooledObject => pooledObject.objectKey == name && pooledObject.IsActive)
                .Select(static pooledObject => pooledObject.Object),
        ];
}
