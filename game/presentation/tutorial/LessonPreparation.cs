using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Prepares the farm for each lesson, so that the player can always do what the lesson asks for.</summary>
internal static class LessonPreparation
{
    private const string FirstCrop = "tomato";

    /// <summary>
    /// The methods that update what a lesson highlights, by lesson ID. Contains the lessons about objects on the farm, and the lesson about
    /// the delivery, which highlights several UI elements.
    /// </summary>
    private static readonly Dictionary<string, Action<TutorialData>> TargetMethods = new()
    {
        [Lessons.Harvest] = static lesson => LessonHighlighter.ShowDragTo(lesson, StartingCells.First, StartingCells.Second),
        [Lessons.Merge] = static lesson => LessonHighlighter.ShowDrag(lesson, StartingCells.Second, StartingCells.First),
        [Lessons.Delivery] = ShowDelivery,
        ["BakeryRoom1"] = ShowBakerySite,
        ["Land1"] = static lesson => LessonHighlighter.PointAt(lesson, GameMatcher.Tile, TutorialMilestones.IsAffordable),
        ["Unknown1"] = static lesson => LessonHighlighter.PointAt(lesson, GameMatcher.UnidentifiedCrop),
        ["Building1"] = static lesson => LessonHighlighter.PointAt(lesson, GameMatcher.Building),
        ["Building2"] = static lesson => LessonHighlighter.ShowFirstVisibleDrag(lesson, MergeableBuildingPairs.Find()),
        ["Animal1"] = static lesson => LessonHighlighter.PointAt(lesson, GameMatcher.Animal),
    };

    private static Pool Pool => Pools.sharedInstance.game!;

    /// <summary>The two tiles in the middle of the board where a new farm has its first plants.</summary>
    private static (IntVector2 First, IntVector2 Second) StartingCells
    {
        get
        {
            var center = Pool.gridEntity!.gridConfig.gridSize / 2;
            return (center, center - IntVector2.one);
        }
    }

    /// <summary>
    /// Returns whether <see cref="TargetMethods"/> contains a method for the lesson. This is the case for lessons that explain objects on
    /// the farm or several UI elements.
    /// </summary>
    public static bool HasComputedTargets(TutorialData lesson) => TargetMethods.ContainsKey(lesson.id);

    public static void Prepare(TutorialData lesson)
    {
        switch (lesson.id)
        {
            case Lessons.Merge:
                RestoreStartingPair();
                break;
            case Lessons.Order:
                AddOrderedProducts();
                break;
            case Lessons.Delivery:
                AddOrderedProducts();
                OpenFirstOrder();
                break;
            case Lessons.Seed:
                AddGoldForSeed();
                break;
        }

        PointAtTargets(lesson);
    }

    /// <summary>
    /// Updates the positions of everything that the lesson highlights, after the camera, the window or the UI has changed.
    /// </summary>
    public static void UpdateTargets(TutorialData lesson)
    {
        if (HasComputedTargets(lesson))
        {
            // The method finds all highlighted areas again.
            lesson.highlightRects = null;
            lesson.highlightCornerRadii = null;
            PointAtTargets(lesson);
        }
        else if (lesson is { pointAt: not null, highlightRects.Length: > 0 })
        {
            // Only the area of the UI element can have moved. It is always the last one.
            lesson.highlightRects = lesson.highlightRects[..^1];
            lesson.highlightCornerRadii = lesson.highlightCornerRadii?[..^1];
            PointAtTargets(lesson);
        }
    }

    private static void PointAtTargets(TutorialData lesson)
    {
        TargetMethods.GetValueOrDefault(lesson.id)?.Invoke(lesson);
        if (lesson.pointAt != null)
        {
            LessonHighlighter.PointAt(lesson, lesson.pointAt, lesson.isRound);
        }
    }

    private static void ShowDelivery(TutorialData lesson)
    {
        LessonHighlighter.PointAt(lesson, "orderTooltip", "deliverButton");
        LessonHighlighter.HighlightElement(lesson, "orderArrow");
    }

    /// <summary>
    /// Replaces a missing plant of the pair that the merge lesson uses. If the player quit right after merging the pair, only one plant is
    /// left.
    /// </summary>
    private static void RestoreStartingPair()
    {
        var (firstCell, secondCell) = StartingCells;
        var firstPlant = FindPlant(firstCell);
        var secondPlant = FindPlant(secondCell);
        if (firstPlant == null && secondPlant != null)
        {
            PlantCrop(firstCell, secondPlant.crop.data.level);
        }
        else if (secondPlant == null && firstPlant != null)
        {
            PlantCrop(secondCell, firstPlant.crop.data.level);
        }
    }

    private static Entity? FindPlant(IntVector2 cell)
    {
        var item = Pool.grid.items[cell.x, cell.y];
        return item is { hasCrop: true } ? item : null;
    }

    private static void PlantCrop(IntVector2 cell, int level) =>
        CropUtils.CreateCropEntity(Pool, cell, CropUtils.CreateCropData(FirstCrop, level, hasSeedBoost: false));

    /// <summary>Adds the products that the player lacks for the current orders, so that the player can deliver any of them.</summary>
    private static void AddOrderedProducts()
    {
        var orders = PlayerUtils.game.player.orders;
        if (orders.activeOrders.Count == 0)
        {
            GameServices.GetOrders().bulkGenerate(1);
        }

        foreach (var order in orders.activeOrders)
        {
            foreach (var (product, requiredAmount) in order.requirements)
            {
                var missingAmount = requiredAmount - ProductUtils.GetNumberOfProduct(product);
                if (missingAmount > 0)
                {
                    ProductUtils.AddRemoveProduct(product, missingAmount);
                }
            }
        }
    }

    /// <summary>Reopens the tooltip of the first order if the player has closed it.</summary>
    private static void OpenFirstOrder()
    {
        if (LessonHighlighter.FindElement("orderTooltip") is { Object.ActiveSelf: false })
        {
            LessonHighlighter.FindElement("orders")?.Object.GetInChildren<ListItemButton>()?.button?.Click();
        }
    }

    /// <summary>Highlights a square that can be cleared for a bakery, and shows the animated hand moving a plant away.</summary>
    private static void ShowBakerySite(TutorialData lesson)
    {
        var site = BakeryPlacement.FindSiteToClear();
        if (site == null)
        {
            return;
        }

        var (plantCell, freeCell) = BakeryPlacement.GetFirstMove(site.Value);
        LessonHighlighter.ShowDrag(lesson, site.Value, BakeryPlacement.BakerySize, plantCell, freeCell);
    }

    /// <summary>Gives the player the gold that they still need to buy the first seed.</summary>
    private static void AddGoldForSeed()
    {
        var seedPrice = CropUtils.GetCropConfig(FirstCrop).purchaseCost[0];
        var missingGold = seedPrice - PlayerUtils.game.player.softCurrency;
        if (missingGold > 0)
        {
            PlayerUtils.EarnSoftCurrency(missingGold);
        }
    }
}
