using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays a building: its construction, its current work and its finished products.</summary>
public sealed class BuildingViewController : ItemViewController
{
    /// <summary>The sorting orders within the building, as the template defines them.</summary>
    private readonly Dictionary<Renderer, int> baseSortingOrders = [];
    private string animationStatus = "";
    private Countdown _countdown;
    private VisualState? _shownState;

    /// <summary>
    /// The construction site. Its first child is the animated building, which replaces it when the construction is finished.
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
        ObjectPool.GetInstance().GetObject(entity.building.data.id)!.SetParent(visual.Object);
        (_shownState, _countdown) = (null, new Countdown());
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

    /// <summary>Updates everything that has changed. Called in each frame.</summary>
    public void UpdateVisual()
    {
        var building = entity.building.data;
        var look = new VisualState(building);
        if (look != _shownState)
        {
            if (_shownState is { IsUnderConstruction: true } && !look.IsUnderConstruction)
            {
                CreateAnimation();
                AnimationUtils.CreateArrivalEffect(entity);
            }

            _shownState = look;
            SetFinished(!building.isUnderConstruction);
            if (!building.isUnderConstruction)
            {
                ShowActivity(building);
            }
        }

        UpdateTimer();
    }

    /// <summary>Updates the remaining time of the construction or of the current recipe.</summary>
    public void UpdateTimer()
    {
        var building = entity.building.data;
        if (building.isUnderConstruction)
        {
            _countdown.Show(constructionProgressText, BuildingUtils.GetBuildingConfig(building.id).constructionTime - building.timer);
            return;
        }

        progressContainer.SetActive(building.activeRecipe != null);
        if (building.activeRecipe is { } recipe)
        {
            var elapsed = building.timer + (recipe.requiredTime * (recipe.outputAmount[0] - building.activeAmount));
            var total = (float)recipe.requiredTime * recipe.outputAmount[0];
            progress.SetValue(elapsed / total);
            _countdown.Show(progressText, total - elapsed);
        }
    }

    /// <summary>Scales the icon above the building up and down while the building has finished products and no work.</summary>
    public void AnimateReadyIcon() => Tweens.Scale(readyContainer, new Vector3(1.025f), 0.5f).OnComplete(
        () => Tweens.Scale(readyContainer, new Vector3(0.975f), 0.5f).OnComplete(() =>
        {
            if (animationStatus == "ready")
            {
                AnimateReadyIcon();
            }
        }));

    public override void SetSortingOrder()
    {
        if (RowSortingOrder is { } row)
        {
            foreach (var (part, order) in baseSortingOrders)
            {
                part.SortingOrder = row + order + 1;
            }

            BuildingAnimation.SetSortinglayer(row + 1);
        }
    }

    public override void SetActiveColor(bool value)
    {
        // Parts that were hidden when the item was dimmed or restored may have the wrong colour, so all parts are restored.
        foreach (var part in Object.GetAllInChildren<SpriteRenderer>(includeInactive: value))
        {
            part.Color = value ? Color.White : disabledColor;
        }
    }

    /// <summary>Presses the building down briefly after a merge.</summary>
    public void UpgradeAnimation() => body.Squash(0.25f);

    protected override void OnCreated()
    {
        foreach (var part in Object.GetAllInChildren<Renderer>(includeInactive: true))
        {
            baseSortingOrders.Add(part, part.SortingOrder);
        }
    }

    private void SetFinished(bool isFinished)
    {
        visual.Enabled = !isFinished;
        AnimatedBuilding.SetActive(isFinished);
        constructionProgressContainer.SetActive(!isFinished);
        if (!isFinished)
        {
            Tweens.Cancel(visual.Object);
            visual.Sprite = BuildingVisualFactory.Instance.GetBuildingSprite("underconstruction", 1);
            preview.Sprite = BuildingVisualFactory.Instance.GetBuildingSprite(entity.building.data.id, 1);
            progressContainer.SetActive(false);
            readyContainer.SetActive(false);
        }
    }

    private void ShowActivity(BuildingGridData building)
    {
        BuildingAnimation.UpdateVisual(entity);
        ShowProducts(building);
        var status = building.activeRecipe != null ? "crafting" : building.readyAmount > 0 ? "ready" : "idle";
        if (status != animationStatus)
        {
            animationStatus = status;
            PlayAnimation(status);
        }
    }

    private void ShowProducts(BuildingGridData building)
    {
        readyContainer.SetActive(building.readyAmount > 0);
        if (building.readyRecipe is { } recipe && building.readyAmount > 0)
        {
            readyProduct.Sprite = ProductVisualFactory.Instance.GetProductImage(recipe.outputId[0]);
            readyParticle.Object.SetActive(building.activeAmount == 0);
            readyParticle.SetFullness(building.readyAmount / (float)(building.readyAmount + building.activeAmount));
        }
        else
        {
            Tweens.Cancel(readyContainer);
        }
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
    private readonly record struct VisualState(int Level, bool IsUnderConstruction, RecipeData? Active, RecipeData? Ready, int ReadyAmount, int ActiveAmount)
    {
        public VisualState(BuildingGridData building)
            : this(building.level, building.isUnderConstruction, building.activeRecipe, building.readyRecipe, building.readyAmount, building.activeAmount)
        {
        }
    }
}
