using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays a building: its construction, its current work and its finished products.</summary>
public sealed class BuildingViewController : ItemViewController
{
    /// <summary>The sorting order of each renderer relative to the building, as set in the template.</summary>
    private readonly Dictionary<Renderer, int> baseSortingOrders = [];
    private string animationStatus = "";
    private Countdown _countdown;
    private VisualState? _shownState;

    /// <summary>
    /// The image of the construction site. When the construction is finished, this image is hidden and its first child, the animated
    /// building, is shown.
    /// </summary>
    public SpriteRenderer visual = null!;

    public SceneObject progressContainer = null!;

    public SpriteProgress progress = null!;

    public WorldLabel progressText = null!;

    public WorldLabel constructionProgressText = null!;

    public SceneObject constructionProgressContainer = null!;

    /// <summary>A preview of the finished building, shown during its construction.</summary>
    public SpriteRenderer preview = null!;

    public SceneObject readyContainer = null!;

    public SpriteRenderer readyProduct = null!;

    public ParticleSystem readyParticle = null!;

    private SceneObject AnimatedBuilding => visual.Object.GetChild(0);

    private IBuildingAnimationController BuildingAnimation => AnimatedBuilding.Get<IBuildingAnimationController>()!;

    public override void Show(bool animated)
    {
        base.Show(animated);
        var building = ObjectPool.GetInstance().GetObject(entity.building.data.id)!;
        building.SetParent(visual.Object);
        _shownState = null;
        _countdown = new Countdown();
        SetSortingOrder();
        UpdateVisual();
        SetActiveColor(true);
    }

    public override void Reset()
    {
        base.Reset();
        animationStatus = "";
        visual.Color = Color.White;
        visual.Object.LocalScale = Vector3.One;
        BuildingAnimation.Idle();
        ObjectPool.GetInstance().ReturnObject(AnimatedBuilding);
    }

    /// <summary>Updates the displayed state and remaining time of the building. Called in each frame.</summary>
    public void UpdateVisual()
    {
        var building = entity.building.data;
        var state = new VisualState(building);
        if (state != _shownState)
        {
            var wasUnderConstruction = _shownState is { IsUnderConstruction: true };
            _shownState = state;
            ShowState(building, isJustFinished: wasUnderConstruction && !building.isUnderConstruction);
        }

        UpdateTimer();
    }

    /// <summary>Updates the remaining time of the construction or of the current recipe.</summary>
    public void UpdateTimer()
    {
        var building = entity.building.data;
        if (building.isUnderConstruction)
        {
            var constructionTime = BuildingUtils.GetBuildingConfig(building.id).constructionTime;
            _countdown.Show(constructionProgressText, constructionTime - building.timer);
            return;
        }

        var recipe = building.activeRecipe;
        progressContainer.SetActive(recipe != null);
        if (recipe == null)
        {
            return;
        }

        // A recipe makes several products one after the other, and the timer counts the time of the current product.
        var outputAmount = recipe.outputAmount[0];
        var finishedAmount = outputAmount - building.activeAmount;
        var elapsedTime = building.timer + (recipe.requiredTime * finishedAmount);
        var totalTime = (float)recipe.requiredTime * outputAmount;
        progress.SetValue(elapsedTime / totalTime);
        _countdown.Show(progressText, totalTime - elapsedTime);
    }

    /// <summary>Scales the icon above the building up and down while the building is idle and has finished products.</summary>
    public void AnimateReadyIcon()
    {
        Tweens.Scale(readyContainer, new Vector3(1.025f), 0.5f).OnComplete(Shrink);

        void Shrink() => Tweens.Scale(readyContainer, new Vector3(0.975f), 0.5f).OnComplete(Repeat);

        void Repeat()
        {
            if (animationStatus == "ready")
            {
                AnimateReadyIcon();
            }
        }
    }

    public override void SetSortingOrder()
    {
        if (RowSortingOrder is not { } rowOrder)
        {
            return;
        }

        // Like all items, the building starts at the second sorting order of its row.
        var buildingOrder = rowOrder + 1;
        foreach (var (renderer, order) in baseSortingOrders)
        {
            renderer.SortingOrder = buildingOrder + order;
        }

        BuildingAnimation.SetSortinglayer(buildingOrder);
    }

    /// <summary>Presses the building down briefly after a merge.</summary>
    public void UpgradeAnimation() => body.Squash(strength: 0.25f);

    protected override void OnCreated()
    {
        foreach (var renderer in Object.GetAllInChildren<Renderer>(includeInactive: true))
        {
            baseSortingOrders.Add(renderer, renderer.SortingOrder);
        }
    }

    /// <summary>Updates the view after the state of the building has changed.</summary>
    /// <param name="isJustFinished">Whether the construction has ended since the previous state.</param>
    private void ShowState(BuildingGridData building, bool isJustFinished)
    {
        if (isJustFinished)
        {
            CreateAnimation();
            AnimationUtils.CreateArrivalEffect(entity);
        }

        SetFinished(!building.isUnderConstruction);
        if (!building.isUnderConstruction)
        {
            ShowActivity(building);
        }
    }

    /// <summary>Shows either the construction site or the finished building.</summary>
    private void SetFinished(bool isFinished)
    {
        visual.Enabled = !isFinished;
        AnimatedBuilding.SetActive(isFinished);
        constructionProgressContainer.SetActive(!isFinished);
        if (isFinished)
        {
            return;
        }

        Tweens.Cancel(visual.Object);
        visual.Sprite = BuildingVisualFactory.Instance.GetBuildingSprite("underconstruction", level: 1);
        preview.Sprite = BuildingVisualFactory.Instance.GetBuildingSprite(entity.building.data.id, level: 1);
        progressContainer.SetActive(false);
        readyContainer.SetActive(false);
    }

    /// <summary>Shows what a finished building is doing, and which products it has finished.</summary>
    private void ShowActivity(BuildingGridData building)
    {
        BuildingAnimation.UpdateVisual(entity);
        ShowProducts(building);
        var status = GetStatus(building);
        if (status != animationStatus)
        {
            animationStatus = status;
            PlayAnimation(status);
        }
    }

    private static string GetStatus(BuildingGridData building)
    {
        if (building.activeRecipe != null)
        {
            return "crafting";
        }

        return building.readyAmount > 0 ? "ready" : "idle";
    }

    private void ShowProducts(BuildingGridData building)
    {
        var hasProducts = building.readyAmount > 0;
        readyContainer.SetActive(hasProducts);
        if (!hasProducts || building.readyRecipe == null)
        {
            Tweens.Cancel(readyContainer);
            return;
        }

        var totalAmount = building.readyAmount + building.activeAmount;
        readyProduct.Sprite = ProductVisualFactory.Instance.GetProductImage(building.readyRecipe.outputId[0]);

        // The sparkles appear only when all products of the recipe are finished.
        readyParticle.Object.SetActive(building.activeAmount == 0);
        readyParticle.SetFullness(building.readyAmount / (float)totalAmount);
    }

    private void PlayAnimation(string status)
    {
        switch (status)
        {
            case "crafting":
                BuildingAnimation.Crafting();
                break;
            case "idle":
                BuildingAnimation.Idle();
                break;
            default:
                BuildingAnimation.Ready();
                Tweens.Cancel(readyContainer);
                AnimateReadyIcon();
                break;
        }
    }

    /// <summary>All values that determine how the building looks.</summary>
    private readonly record struct VisualState(
        int Level, bool IsUnderConstruction, RecipeData? ActiveRecipe, RecipeData? ReadyRecipe, int ReadyAmount, int ActiveAmount)
    {
        public VisualState(BuildingGridData building)
            : this(
                building.level,
                building.isUnderConstruction,
                building.activeRecipe,
                building.readyRecipe,
                building.readyAmount,
                building.activeAmount)
        {
        }
    }
}
