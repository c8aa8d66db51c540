using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

/// <summary>Visual effects for harvests and rewards.</summary>
public static class AnimationUtils
{
    private const float FlightStartInterval = 0.1f;
    private const int MaxCoins = 10;
    private const int MaxProducts = 10;
    private const int GoldPerCoin = 5;
    private const float MaxCoinScale = 2.2f;
    private const float MinPathLength = 0.00001f;

    /// <summary>The distance from the left edge of the gold display to the centre of its coin icon, in canvas units.</summary>
    private const float CoinIconOffset = 50;

    /// <summary>
    /// The position of a multiplier image, such as "x2", relative to the harvested item, in world units. Customers would hide the image if
    /// it were higher.
    /// </summary>
    private static readonly Vector3 MultiplierOffset = new(0, 0.3f, 0);

    /// <summary>The starting position of the confetti, relative to the centre of the view.</summary>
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
    /// <param name="curveDirection">0 for a path that curves to the upper left, 1 for a path that curves to the lower right.</param>
    public static FlightPath CreateBezierPath(Vector3 startPoint, Vector3 endPoint, int curveDirection)
    {
        var start = startPoint with { Z = 0 };
        var end = endPoint with { Z = 0 };
        var middle = (start + end) / 2;

        // This direction always points to the upper left. It is perpendicular only to paths that rise to the right or fall to the left, so
        // other paths are bent at an oblique angle.
        var direction = new Vector3(-MathF.Abs(end.Y - start.Y), MathF.Abs(end.X - start.X), 0);
        var length = direction.Length();
        if (length > MinPathLength)
        {
            var offset = direction / length;
            middle += curveDirection < 1 ? offset : -offset;
        }

        // Both control points of the Bézier curve are the same, so the curve is symmetrical.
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
    /// Shows products that fly into the player's storage one after the other. Only the first few products of a large harvest are shown.
    /// </summary>
    public static void CreateProductCollectionAnimation(Entity entity, string id, int amount)
    {
        var start = entity.viewPosition;
        var shownCount = Math.Min(amount, MaxProducts);
        StartProductFlights(id, shownCount, (product, curveDirection) => CollectProductAnimation(product, start, curveDirection));
    }

    /// <summary>Shows a seed that flies to a tile outside the view, so that the player sees where it went.</summary>
    public static void CreateSowingAnimation(string id, Vector3 start, Vector3 target) =>
        StartProductFlights(id, count: 1, (seed, curveDirection) => StartProductFlight(seed, start, curveDirection, () => target));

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
    public static void CreateCoinCollectionAnimation(int amount, Vector3 startPosition)
    {
        var coinCount = amount < 1 ? 0 : Math.Min((amount / GoldPerCoin) + 1, MaxCoins);
        var coinScale = GetCoinScale(amount);
        StartFlights("Coin", coinCount, (coin, curveDirection) => CollectCoinAnimation(coin, startPosition, curveDirection, coinScale));
    }

    public static void CollectProductAnimation(SceneObject sceneObject, Vector3 startPosition, int curveDirection) =>
        StartProductFlight(sceneObject, startPosition, curveDirection, GetStoragePosition);

    public static void CollectCoinAnimation(SceneObject sceneObject, Vector3 startPosition, int curveDirection, float size = 1)
    {
        sceneObject.SetActive(true);
        FlightAnimation.AnimateScale(sceneObject, from: 1.1f * size, maximum: 1.6f * size, to: size);
        FlightAnimation.Start(sceneObject, startPosition, curveDirection, GetCoinIconPosition, () =>
        {
            GameServices.PlayEffect("goldgained");
            GoldCounter?.PlayReceived();
            ObjectPool.GetInstance().ReturnObject(sceneObject);
        });
    }

    /// <summary>Returns the scale of the coins: 1 for up to 1,000 gold, and 2 for a million.</summary>
    private static float GetCoinScale(int amount) => Math.Clamp(MathF.Log10(Math.Max(1, amount)) / 3, 1, MaxCoinScale);

    private static Entity CreateEffect(Entity entity, string poolName, Vector3 offset) =>
        entity.Pool.CreateEntity().AddPosition(entity.position.value + offset).AddPrefab(poolName).IsParticle(true);

    private static void StartProductFlight(SceneObject product, Vector3 start, int curveDirection, Func<Vector3> getTarget)
    {
        product.SetActive(true);
        FlightAnimation.AnimateScale(product, from: 0.7f, maximum: 1.6f, to: 0.8f);
        FlightAnimation.Start(product, start, curveDirection, getTarget, () => ObjectPool.GetInstance().ReturnObject(product));
    }

    /// <summary>Takes objects from the pool, gives them the product's sprite and starts their flight one after the other.</summary>
    /// <param name="startFlight">
    /// Starts the flight of an object. The number is the direction in which the path curves, as in <see cref="CreateBezierPath"/>.
    /// </param>
    private static void StartProductFlights(string productId, int count, Action<SceneObject, int> startFlight)
    {
        var sprite = ProductVisualFactory.Instance.GetProductImage(productId);
        StartFlights("Fruit", count, (product, curveDirection) =>
        {
            product.GetInChildren<SpriteRenderer>(includeInactive: true)!.Sprite = sprite;
            startFlight(product, curveDirection);
        });
    }

    /// <summary>
    /// Takes objects from a pool one after the other, and starts their flight. All paths curve in the same direction, which is random.
    /// </summary>
    private static void StartFlights(string poolName, int count, Action<SceneObject, int> startFlight)
    {
        var curveDirection = GameRandom.Range(0, 2);
        for (var i = 0; i < count; i++)
        {
            Util.DelayedCall(i * FlightStartInterval, () =>
            {
                var flyingObject = ObjectPool.GetInstance().GetObject(poolName);
                if (flyingObject != null)
                {
                    startFlight(flyingObject, curveDirection);
                }
            });
        }
    }

    /// <summary>Returns the UI element that lessons know by this name, or null if it does not exist.</summary>
    private static SceneObject? FindTutorialTarget(string name)
    {
        var target = ContextManager.Inst["ui"]?.GetValue<SceneObject>($"tutorialref.{name}");
        return target is { IsAlive: true } ? target : null;
    }

    /// <summary>Returns the position of the coin icon in the gold display, or its expected position if there is no display yet.</summary>
    private static Vector3 GetCoinIconPosition()
    {
        var counter = GoldCounter?.Object;
        var transform = counter?.Get<UiTransform>();
        if (transform == null)
        {
            var expectedScreenPosition = new Vector2(70, Screen.Height - 74);
            return InputUtils.ScreenToWorld(expectedScreenPosition);
        }

        var iconCenter = new Vector2(transform.Area.X + CoinIconOffset, transform.Area.Center.Y);
        return new Vector3(Vector2.Transform(iconCenter, counter!.WorldMatrix), 0);
    }

    /// <summary>Returns the centre of the storage button, or its expected position if there is no button yet.</summary>
    private static Vector3 GetStoragePosition()
    {
        var button = FindTutorialTarget("storageButton");
        var transform = button?.Get<UiTransform>();
        return transform == null
            ? InputUtils.ScreenToWorld(new Vector2(90, 140))
            : new Vector3(Vector2.Transform(transform.Area.Center, button!.WorldMatrix), 0);
    }
}
