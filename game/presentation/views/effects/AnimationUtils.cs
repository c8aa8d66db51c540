using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

/// <summary>Visual effects for harvests and rewards.</summary>
public static class AnimationUtils
{
    private const float LaunchInterval = 0.1f;
    private const int MaxCoins = 10;
    private const int MaxProducts = 10;
    private const int GoldPerCoin = 5;
    private const float MaxCoinScale = 2.2f;

    /// <summary>The distance from the left edge of the gold display to its coin icon.</summary>
    private const float CoinIconOffset = 50;

    /// <summary>Starts an effect slightly above its item, where the customers do not hide it.</summary>
    private static readonly Vector3 MultiplierOffset = new(0, 0.3f, 0);
    private static readonly Vector3 CelebrationOffset = new(0, -4, 0);

    /// <summary>The gold display, or null if it does not exist yet.</summary>
    public static FeedbackAnimation? GoldCounter => FindTutorialTarget("purse")?.Get<FeedbackAnimation>();

    /// <summary>Returns the colour of sparkles, from white at 0 to warm yellow at 1.</summary>
    public static Color GetParticleColor(float lerpAmount)
    {
        var t = Math.Clamp(lerpAmount, 0, 1);
        return new Color(1, 1 - (0.06f * t), 1 - (0.72f * t));
    }

    /// <summary>Returns a slightly curved path between two points.</summary>
    /// <param name="curveDirection">The side to which the path curves: 0 or 1.</param>
    public static FlightPath CreateBezierPath(Vector3 startPoint, Vector3 endPoint, int curveDirection)
    {
        var (a, b) = (MathF.Abs(endPoint.Y - startPoint.Y), MathF.Abs(endPoint.X - startPoint.X));
        var length = MathF.Sqrt((a * a) + (b * b));
        var aside = length <= 0.00001f ? Vector3.Zero : new Vector3(-a, b, 0) / length * (curveDirection < 1 ? 1 : -1);
        var (start, end) = (startPoint with { Z = 0 }, endPoint with { Z = 0 });
        var middle = ((start + end) / 2) + aside;
        return new FlightPath(start, middle, middle, end);
    }

    /// <summary>Shows products that jump out of a harvested item.</summary>
    public static void CreateHarvestEffect(Entity entity, string productId)
    {
        if (!entity.isDestroy)
        {
            CreateEffect(entity, "HarvestFx", Vector3.Zero).AddHarvestParticle(productId);
        }
    }

    /// <summary>Shows the multiplier of a harvest if it is greater than 1.</summary>
    public static void CreateBoostedHarvestEffect(Entity entity)
    {
        var multiplier = ProductUtils.CurrentHarvestMultiplier();
        if (multiplier > 1 && !entity.isDestroy)
        {
            CreateEffect(entity, multiplier >= 4 ? "x4FX" : "x2FX", MultiplierOffset);
        }
    }

    /// <summary>
    /// Shows products that fly to the storage one after the other. Only the first few products of a large harvest are shown.
    /// </summary>
    public static void CreateProductCollectionAnimation(Entity entity, string id, int amount)
    {
        var start = entity.viewPosition;
        LaunchProducts(id, Math.Min(amount, MaxProducts), (product, direction) => CollectProductAnimation(product, start, direction));
    }

    /// <summary>Shows a seed that flies to a tile outside the view, so that the player sees where it went.</summary>
    public static void CreateSowingAnimation(string id, Vector3 start, Vector3 target) =>
        LaunchProducts(id, 1, (seed, direction) => StartProductFlight(seed, start, direction, () => target));

    /// <summary>Shows dust and stars where an item has arrived on the board.</summary>
    public static void CreateArrivalEffect(Entity entity)
    {
        var isLarge = entity.hasGridElement && entity.gridElement.size != IntVector2.one;
        CreateEffect(entity, isLarge ? "BigArrival" : "Arrival", Vector3.Zero);
    }

    /// <summary>Shows confetti and plays a fanfare, for rare achievements.</summary>
    public static void Celebrate()
    {
        GameServices.PlayEffect("fanfare");
        var start = Camera.Main.Object.Position + (CelebrationOffset * FarmCamera.Scale);
        Pools.sharedInstance.game!.CreateEntity().AddPosition(start with { Z = 0 }).AddPrefab("Celebration").IsParticle(true);
    }

    /// <summary>Shows coins that fly to the gold display. Greater amounts show more and larger coins.</summary>
    public static void CreateCoinCollectionAnimation(int amount, Vector3 startPosition) => Launch(
        "Coin",
        amount < 1 ? 0 : Math.Min((amount / GoldPerCoin) + 1, MaxCoins),
        (coin, direction) => CollectCoinAnimation(coin, startPosition, direction, GetCoinScale(amount)));

    public static void CollectProductAnimation(SceneObject sceneObject, Vector3 startPosition, int curveDirection) =>
        StartProductFlight(sceneObject, startPosition, curveDirection, GetStoragePosition);

    public static void CollectCoinAnimation(SceneObject sceneObject, Vector3 startPosition, int curveDirection, float size = 1)
    {
        sceneObject.SetActive(true);
        FlightAnimation.AnimateScale(sceneObject, 1.1f * size, 1.6f * size, size);
        FlightAnimation.Start(sceneObject, startPosition, curveDirection, GetCoinIconPosition, () =>
        {
            GameServices.PlayEffect("goldgained");
            GoldCounter?.PlayReceived();
            ObjectPool.GetInstance().ReturnObject(sceneObject);
        });
    }

    /// <summary>Returns the scale of the coins: 1 for up to 1,000 gold, and 2 for a million.</summary>
    private static float GetCoinScale(int amount) => Math.Clamp(MathF.Log10(Math.Max(1, amount)) / 3, 1, MaxCoinScale);

    private static Entity CreateEffect(Entity entity, string pool, Vector3 offset) =>
        entity.Pool.CreateEntity().AddPosition(entity.position.value + offset).AddPrefab(pool).IsParticle(true);

    private static void StartProductFlight(SceneObject product, Vector3 start, int direction, Func<Vector3> getTarget)
    {
        product.SetActive(true);
        FlightAnimation.AnimateScale(product, 0.7f, 1.6f, 0.8f);
        FlightAnimation.Start(product, start, direction, getTarget, () => ObjectPool.GetInstance().ReturnObject(product));
    }

    private static void LaunchProducts(string id, int count, Action<SceneObject, int> fly)
    {
        var picture = ProductVisualFactory.Instance.GetProductImage(id);
        Launch("Fruit", count, (product, direction) =>
        {
            product.GetInChildren<SpriteRenderer>(includeInactive: true)!.Sprite = picture;
            fly(product, direction);
        });
    }

    /// <summary>Takes objects from a pool one after the other and starts their flight. All of them curve to the same side.</summary>
    private static void Launch(string pool, int count, Action<SceneObject, int> fly)
    {
        var direction = GameRandom.Range(0, 2);
        for (var i = 0; i < count; i++)
        {
            Util.DelayedCall(i * LaunchInterval, () =>
            {
                if (ObjectPool.GetInstance().GetObject(pool) is { } flying)
                {
                    fly(flying, direction);
                }
            });
        }
    }

    private static SceneObject? FindTutorialTarget(string name) =>
        ContextManager.Inst["ui"]?.GetValue<SceneObject>($"tutorialref.{name}") is { IsAlive: true } part ? part : null;

    /// <summary>Returns the position of the coin icon in the gold display, or its expected position if there is no display yet.</summary>
    private static Vector3 GetCoinIconPosition() => GoldCounter?.Object is { } purse && purse.Get<Rectangle>() is { } area
        ? new Vector3(Vector2.Transform(new Vector2(area.Area.X + CoinIconOffset, area.Area.Center.Y), purse.WorldMatrix), 0)
        : InputUtils.ScreenToWorld(new Vector2(70, Screen.Height - 74));

    /// <summary>Returns the centre of the storage button, or its expected position if there is no button yet.</summary>
    private static Vector3 GetStoragePosition()
    {
        var button = FindTutorialTarget("storageButton");
        return button?.Get<Rectangle>() is { } area
            ? new Vector3(Vector2.Transform(area.Area.Center, button!.WorldMatrix), 0)
            : InputUtils.ScreenToWorld(new Vector2(90, 140));
    }
}
