using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Makes sure that a lesson can be done when it is shown, whatever has happened to the farm before.</summary>
internal static class LessonPreparation
{
    private const string FirstCrop = "tomato";

    /// <summary>How lessons point at what they speak of on the farm, or at more than one thing, which another window may show elsewhere.</summary>
    private static readonly Dictionary<string, Action<TutorialData>> OnFarm = new()
    {
        [Lessons.Harvest] = static lesson => LessonPointer.DragTo(lesson, FirstCells.First, FirstCells.Second),
        [Lessons.Merge] = static lesson => LessonPointer.DragFrom(lesson, FirstCells.Second, FirstCells.First),
        [Lessons.Delivery] = ShowDelivery,
        ["BakeryRoom1"] = ShowBakerySite,
        ["Land1"] = static lesson => LessonPointer.PointAt(lesson, GameMatcher.Tile, TutorialMilestones.IsAffordable),
        ["Unknown1"] = static lesson => LessonPointer.PointAt(lesson, GameMatcher.UnidentifiedCrop),
        ["Building1"] = static lesson => LessonPointer.PointAt(lesson, GameMatcher.Building),
        ["Building2"] = static lesson => LessonPointer.DragAny(lesson, RestingPairs.Find()),
        ["Animal1"] = static lesson => LessonPointer.PointAt(lesson, GameMatcher.Animal),
    };

    private static Pool Pool => Pools.sharedInstance.game!;

    /// <summary>The two tiles in the middle on which a new farm begins.</summary>
    private static (IntVector2 First, IntVector2 Second) FirstCells
    {
        get
        {
            var middle = Pool.gridEntity!.gridConfig.gridSize / 2;
            return (middle, middle - IntVector2.one);
        }
    }

    /// <summary>Whether a lesson shows something that stands on the farm.</summary>
    public static bool IsOnFarm(TutorialData lesson) => OnFarm.ContainsKey(lesson.id);

    public static void Prepare(TutorialData lesson)
    {
        switch (lesson.id)
        {
            case Lessons.Merge:
                PlantPair();
                break;
            case Lessons.Order:
                StockOrders();
                break;
            case Lessons.Delivery:
                StockOrders();
                OpenOrder();
                break;
            case Lessons.Seed:
                PayForSeed();
                break;
        }

        Point(lesson);
    }

    /// <summary>Finds what the lesson shows on the farm, or the part of the interface, which is the last of its holes, where it is now.</summary>
    public static void PointAgain(TutorialData lesson)
    {
        if (IsOnFarm(lesson))
        {
            (lesson.highlightRects, lesson.highlightCorners) = (null, null);
            Point(lesson);
        }
        else if (lesson is { pointAt: not null, highlightRects.Length: > 0 })
        {
            (lesson.highlightRects, lesson.highlightCorners) = (lesson.highlightRects[..^1], lesson.highlightCorners?[..^1]);
            Point(lesson);
        }
    }

    private static void Point(TutorialData lesson)
    {
        OnFarm.GetValueOrDefault(lesson.id)?.Invoke(lesson);
        if (lesson.pointAt != null)
        {
            LessonPointer.PointAt(lesson, lesson.pointAt, lesson.isRound);
        }
    }

    private static void ShowDelivery(TutorialData lesson)
    {
        LessonPointer.PointAt(lesson, "orderTooltip", "deliverButton");
        LessonPointer.Light(lesson, "orderArrow");
    }

    /// <summary>A farm that was left right after the merge has but one plant there.</summary>
    private static void PlantPair()
    {
        var (first, second) = (PlantAt(FirstCells.First), PlantAt(FirstCells.Second));
        if ((first ?? second) is { } left)
        {
            _ = first ?? Plant(FirstCells.First, left.crop.data.level);
            _ = second ?? Plant(FirstCells.Second, left.crop.data.level);
        }
    }

    private static Entity? PlantAt(IntVector2 cell) => Pool.grid.items[cell.x, cell.y] is { hasCrop: true } plant ? plant : null;

    private static Entity Plant(IntVector2 cell, int level) =>
        CropUtils.CreateCropEntity(Pool, cell, CropUtils.CreateCropData(FirstCrop, level, false));

    /// <summary>Any of the first customers can be served.</summary>
    private static void StockOrders()
    {
        if (PlayerUtils.game.player.orders.activeOrders.Count == 0)
        {
            GameServices.GetOrders().bulkGenerate(1);
        }

        foreach (var order in PlayerUtils.game.player.orders.activeOrders)
        {
            foreach (var (product, amount) in order.requirements)
            {
                var missing = amount - ProductUtils.GetNumberOfProduct(product);
                if (missing > 0)
                {
                    ProductUtils.AddRemoveProduct(product, missing);
                }
            }
        }
    }

    /// <summary>A quick player may have closed again what was just opened.</summary>
    private static void OpenOrder()
    {
        if (LessonPointer.PartOf("orderTooltip") is { Object.ActiveSelf: false })
        {
            LessonPointer.PartOf("orders")?.Object.GetInChildren<ListItemButton>()?.button?.Click();
        }
    }

    /// <summary>Shows where a bakery could stand, and lets the hand carry the first plant from there.</summary>
    private static void ShowBakerySite(TutorialData lesson)
    {
        if (BakerySite.FindCrowded() is { } site)
        {
            var (plant, free) = BakerySite.FirstMove(site);
            LessonPointer.DragFrom(lesson, site, BakerySite.Size, plant, free);
        }
    }

    private static void PayForSeed()
    {
        var missing = CropUtils.GetCropConfig(FirstCrop).purchaseCost[0] - PlayerUtils.game.player.softCurrency;
        if (missing > 0)
        {
            PlayerUtils.EarnSoftCurrency(missing);
        }
    }
}
