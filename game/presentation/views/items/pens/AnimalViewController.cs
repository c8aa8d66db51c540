using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays an animal pen: the fence, the animals and their products.</summary>
public sealed class AnimalViewController : ItemViewController
{
    private static readonly Vector3[] DefaultPositions =
    [
        new(0.029f, -0.353f, 0), new(-0.951f, 0.547f, 0), new(1.124f, 0.602f, 0), new(-0.959f, -1.356f, 0), new(1.09f, -1.309f, 0),
    ];

    private static readonly Vector3[] DefaultScales = [new(0.8f, 0.8f, 0), new(0.8f, 0.8f, 0), new(-0.8f, 0.8f, 0), new(0.8f, 0.8f, 0), new(-0.8f, 0.8f, 0)];

    private Countdown _countdown;

    /// <summary>The pen level that the animals were created for, or 0 if there are none yet.</summary>
    private int _shownLevel;

    public SpriteRenderer fenceBase = null!;

    public SpriteRenderer fenceFront = null!;

    public SpriteRenderer constructionImage = null!;

    public SceneObject animalContainer = null!;

    /// <summary>The positions for animals. A pen at level N uses the first N.</summary>
    public SceneObject[] animalTransforms = [];

    public WorldLabel constructionProgressText = null!;

    public SceneObject constructionProgressContainer = null!;

    /// <summary>A preview of the finished pen, shown during its construction.</summary>
    public SpriteRenderer preview = null!;

    public SceneObject readyContainer = null!;

    public SpriteRenderer readyProduct = null!;

    public ParticleSystem readyParticle = null!;

    /// <summary>The positions of the animals in the pen: an array for each pen level, starting with level 1.</summary>
    public Vector3[][] AnimalPositions { get; } = [.. Enumerable.Repeat(DefaultPositions, 5)];

    /// <summary>
    /// The scales of the animals in the pen: an array for each pen level, starting with level 1. A negative X mirrors the animal.
    /// </summary>
    public Vector3[][] AnimalScales { get; } = [.. Enumerable.Repeat(DefaultScales, 5)];

    public override void Show(bool animated)
    {
        base.Show(animated);
        _countdown = new Countdown();

        // No pen has level 0, so UpdateVisual creates the animals.
        _shownLevel = 0;
        UpdateVisual();
        SetSortingOrder();
        SetActiveColor(true);
        if (entity.animal.data.isUnderConstruction)
        {
            UnderConstruction();
        }
        else
        {
            Ready();
        }
    }

    public void UpdateVisual()
    {
        var pen = entity.animal.data;
        if (pen.isUnderConstruction)
        {
            UpdateTimer();
            return;
        }

        var fence = AnimalVisualFactory.Instance.GetFence(pen.id);
        fenceBase.Sprite = fence.penBase;
        fenceFront.Sprite = fence.penFront;

        // The animals are replaced only when the level changes. Otherwise, their animation would restart with each new product.
        var previousLevel = _shownLevel;
        if (pen.level == previousLevel)
        {
            SetSortingOrder();
        }
        else
        {
            _shownLevel = pen.level;
            ShowAnimals(pen);
        }

        var config = AnimalUtils.GetAnimalConfig(pen.id);
        readyProduct.Sprite = ProductVisualFactory.Instance.GetProductImage(config.productId);
        ShowProducts(pen.productAmount, config.capacity[pen.level - 1]);
        var isUpgrade = previousLevel > 0 && previousLevel != pen.level;
        if (isUpgrade)
        {
            body.Squash(strength: 0.25f);
        }
    }

    /// <summary>Updates the remaining time of the construction.</summary>
    public void UpdateTimer()
    {
        var pen = entity.animal.data;
        if (pen.isUnderConstruction)
        {
            var constructionTime = AnimalUtils.GetAnimalConfig(pen.id).constructionTime;
            _countdown.Show(constructionProgressText, constructionTime - pen.generalTimer);
        }
    }

    public void ShowAnimals(AnimalGridData data)
    {
        for (var i = 0; i < animalTransforms.Length; i++)
        {
            // The pen has an animal for each level. Those of higher levels are hidden.
            var slot = animalTransforms[i];
            slot.SetActive(i < data.level);
            if (slot.ChildCount > 0)
            {
                ObjectPool.GetInstance().ReturnObject(slot.GetChild(0));
            }

            GetAnimal(slot, data, i);
        }

        SetSortingOrder();
    }

    /// <summary>Takes an animal from its pool and adds it to the pen.</summary>
    public void GetAnimal(SceneObject slot, AnimalGridData data, int index)
    {
        var animal = ObjectPool.GetInstance().GetObject($"{data.id}{data.level}");
        if (animal == null)
        {
            return;
        }

        slot.LocalPosition = AnimalPositions[data.level - 1][index];
        slot.LocalScale = AnimalScales[data.level - 1][index];
        animal.SetParent(slot);
        animal.LocalScale = Vector3.One;
        animal.LocalPosition = Vector3.Zero;
        animal.SetActive(true);

        // The pen may be dragged or dimmed, and the animal must look the same.
        foreach (var renderer in animal.GetAllInChildren<SpriteRenderer>(includeInactive: true))
        {
            renderer.SortingLayer = fenceBase.SortingLayer;
            renderer.Color = fenceBase.Color;
        }

        // Each animal has a different speed. Otherwise, all of them would move in step.
        animal.Get<AnimalLayerController>()!.GetAnimator().Speed = 0.85f + (0.08f * index);
    }

    /// <summary>Scales the icon above the pen up and down.</summary>
    public void AnimateReadyIcon()
    {
        readyContainer.SetActive(true);
        if (!Tweens.IsTweening(readyContainer))
        {
            AnimateReadyIconLoop();
        }
    }

    public override void SetSortingOrder()
    {
        if (RowSortingOrder is not { } rowOrder)
        {
            return;
        }

        // The animals are drawn between the back and the front of the fence, with the orders from 2 to 6.
        fenceBase.SortingOrder = rowOrder + 1;
        constructionImage.SortingOrder = rowOrder + 1;
        SetSortingOrders(constructionProgressContainer, rowOrder + 2);
        preview.SortingOrder = rowOrder + 3;
        fenceFront.SortingOrder = rowOrder + 7;
        SetSortingOrders(readyContainer, rowOrder + 7);
        readyProduct.SortingOrder = rowOrder + 8;
        readyParticle.SortingOrder = rowOrder + 8;
        if (animalContainer.ActiveInHierarchy)
        {
            UpdateAnimals(rowOrder);
        }
    }

    public void UnderConstruction() => SetFinished(isFinished: false);

    public void Ready() => SetFinished(isFinished: true);

    private void SetFinished(bool isFinished)
    {
        if (isFinished && constructionImage.Object.ActiveSelf)
        {
            CreateAnimation();
        }

        fenceBase.Object.SetActive(isFinished);
        fenceFront.Object.SetActive(isFinished);
        animalContainer.SetActive(isFinished);
        constructionImage.Object.SetActive(!isFinished);
        constructionProgressContainer.SetActive(!isFinished);
        if (!isFinished)
        {
            readyContainer.SetActive(false);
            preview.Sprite = AnimalVisualFactory.Instance.GetPreviewSprite(entity.animal.data.id, level: 1);
        }
    }

    private void ShowProducts(int amount, int capacity)
    {
        readyParticle.SetFullness(amount / (float)capacity);
        if (amount > 0)
        {
            AnimateReadyIcon();
            return;
        }

        readyContainer.SetActive(false);
        Tweens.Cancel(readyContainer);
    }

    private void AnimateReadyIconLoop()
    {
        Tweens.Scale(readyContainer, new Vector3(1.025f), 0.5f).OnComplete(Shrink);

        void Shrink() => Tweens.Scale(readyContainer, new Vector3(0.975f), 0.5f).OnComplete(AnimateReadyIconLoop);
    }

    private static void SetSortingOrders(SceneObject container, int sortingOrder)
    {
        foreach (var renderer in container.GetAllInChildren<Renderer>(includeInactive: true))
        {
            renderer.SortingOrder = sortingOrder;
        }
    }

    /// <summary>Updates the sorting order of all animals, and lets them sleep while the pen is idle.</summary>
    private void UpdateAnimals(int rowOrder)
    {
        var pen = entity.animal.data;
        foreach (var slot in animalTransforms)
        {
            var animal = slot.ChildCount == 0 ? null : slot.GetChild(0).Get<AnimalLayerController>();
            if (animal == null)
            {
                continue;
            }

            animal.SetSortingLayer(rowOrder);
            if (pen.isActive)
            {
                animal.Idle();
                continue;
            }

            animal.Sleep(isFlipped: slot.LocalScale.X < 0);
            if (pen.productAmount > 0)
            {
                // The icon of the finished products would cover half of the marker.
                animal.HideSleepMarker();
            }
        }
    }
}
