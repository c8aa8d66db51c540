using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What an animal pen looks like: fences, the animals between them, and what they have made.</summary>
public sealed class AnimalViewController : ItemViewController
{
    private static readonly Vector3[] Places =
    [
        new(0.029f, -0.353f, 0), new(-0.951f, 0.547f, 0), new(1.124f, 0.602f, 0), new(-0.959f, -1.356f, 0), new(1.09f, -1.309f, 0),
    ];

    private static readonly Vector3[] Scales = [new(0.8f, 0.8f, 0), new(0.8f, 0.8f, 0), new(-0.8f, 0.8f, 0), new(0.8f, 0.8f, 0), new(-0.8f, 0.8f, 0)];

    private Countdown _countdown;
    private int _shownLevel;

    /// <summary>The level whose animals stand in the pen; 0 before they have come.</summary>
    private int _herd;

    public SpriteRenderer fenceBase = null!;

    public SpriteRenderer fenceFront = null!;

    public SpriteRenderer constructionImage = null!;

    public SceneObject animalContainer = null!;

    /// <summary>The places for animals; as many are in use as the pen has levels.</summary>
    public SceneObject[] animalTransforms = [];

    public WorldLabel constructionProgressText = null!;

    public SceneObject constructionProgressContainer = null!;

    /// <summary>What a site is to become.</summary>
    public SpriteRenderer plan = null!;

    public SceneObject readyContainer = null!;

    public SpriteRenderer readyProduct = null!;

    public ParticleSystem readyParticle = null!;

    /// <summary>By level and place.</summary>
    public Vector3[][] AnimalPositions { get; } = [.. Enumerable.Repeat(Places, 5)];

    /// <summary>By level and place; a negative width mirrors the animal.</summary>
    public Vector3[][] AnimalScales { get; } = [.. Enumerable.Repeat(Scales, 5)];

    public override void Show(bool animated)
    {
        base.Show(animated);
        _countdown = new Countdown();
        (_shownLevel, _herd) = (entity.animal.data.level, 0);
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

        var (fence, config) = (AnimalVisualFactory.Instance.GetFence(pen.id), AnimalUtils.GetAnimalConfig(pen.id));
        fenceBase.Sprite = fence.penBase;
        fenceFront.Sprite = fence.penFront;
        if (pen.level == _herd)
        {
            // With each egg they would all begin to move anew.
            SetSortingOrder();
        }
        else
        {
            _herd = pen.level;
            ShowAnimals(pen);
        }

        readyProduct.Sprite = ProductVisualFactory.Instance.GetProductImage(config.productId);
        ShowProducts(pen.productAmount, config.capacity[pen.level - 1]);
        if (pen.level != _shownLevel)
        {
            _shownLevel = pen.level;
            body.Press(0.25f);
        }
    }

    /// <summary>Writes how long the construction still takes.</summary>
    public void UpdateTimer()
    {
        var pen = entity.animal.data;
        if (pen.isUnderConstruction)
        {
            _countdown.Show(constructionProgressText, AnimalUtils.GetAnimalConfig(pen.id).constructionTime - pen.generalTimer);
        }
    }

    public void ShowAnimals(AnimalGridData data)
    {
        for (var i = 0; i < animalTransforms.Length; i++)
        {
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

    /// <summary>Puts an animal into a place of the pen.</summary>
    public void GetAnimal(SceneObject slot, AnimalGridData data, int index)
    {
        if (ObjectPool.GetInstance().GetObject($"{data.id}{data.level}") is not { } animal)
        {
            return;
        }

        slot.LocalPosition = AnimalPositions[data.level - 1][index];
        slot.LocalScale = AnimalScales[data.level - 1][index];
        animal.SetParent(slot);
        animal.LocalScale = Vector3.One;
        animal.LocalPosition = Vector3.Zero;
        animal.SetActive(true);

        // The pen may be in the hand, or dimmed.
        foreach (var part in animal.GetAllInChildren<SpriteRenderer>(includeInactive: true))
        {
            (part.SortingLayer, part.Color) = (fenceBase.SortingLayer, fenceBase.Color);
        }

        // A herd that breathes in step looks like a machine.
        animal.Get<AnimalLayerController>()!.GetAnimator().Speed = 0.85f + (0.08f * index);
    }

    /// <summary>Lets the icon over the pen bob.</summary>
    public void AnimateReadyIcon()
    {
        readyContainer.SetActive(true);
        if (!Tweens.IsTweening(readyContainer))
        {
            Bob();
        }
    }

    public override void SetSortingOrder()
    {
        if (RowOrder is not { } row)
        {
            return;
        }

        fenceBase.SortingOrder = constructionImage.SortingOrder = row + 1;
        foreach (var part in constructionProgressContainer.GetAllInChildren<Renderer>(includeInactive: true))
        {
            part.SortingOrder = row + 2;
        }

        plan.SortingOrder = row + 3;
        fenceFront.SortingOrder = row + 7;
        foreach (var part in readyContainer.GetAllInChildren<Renderer>(includeInactive: true))
        {
            part.SortingOrder = row + 7;
        }

        readyProduct.SortingOrder = readyParticle.SortingOrder = row + 8;
        if (animalContainer.ActiveInHierarchy)
        {
            SortAnimals(row);
        }
    }

    public void UnderConstruction() => ShowFinished(false);

    public void Ready() => ShowFinished(true);

    public override void SetActiveColor(bool value)
    {
        // What was hidden meanwhile may be dimmed from before.
        foreach (var part in Object.GetAllInChildren<SpriteRenderer>(includeInactive: value))
        {
            part.Color = value ? Color.White : disabledColor;
        }
    }

    private void ShowFinished(bool isFinished)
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
            plan.Sprite = AnimalVisualFactory.Instance.GetPreviewSprite(entity.animal.data.id, 1);
        }
    }

    private void ShowProducts(int amount, int capacity)
    {
        readyParticle.ShowFullness(amount / (float)capacity);
        if (amount > 0)
        {
            AnimateReadyIcon();
            return;
        }

        readyContainer.SetActive(false);
        Tweens.Cancel(readyContainer);
    }

    private void Bob() => Tweens.Scale(readyContainer, new Vector3(1.025f), 0.5f).OnComplete(
        () => Tweens.Scale(readyContainer, new Vector3(0.975f), 0.5f).OnComplete(Bob));

    private void SortAnimals(int row)
    {
        var isAwake = entity.animal.data.isActive;
        foreach (var slot in animalTransforms)
        {
            if (slot.ChildCount == 0 || slot.GetChild(0).Get<AnimalLayerController>() is not { } animal)
            {
                continue;
            }

            animal.SetSortingLayer(row);
            if (isAwake)
            {
                animal.Idle();
            }
            else
            {
                animal.Sleep(slot.LocalScale.X < 0);
                if (entity.animal.data.productAmount > 0)
                {
                    // The sign with what they have made would cover half of it.
                    animal.ForgetDream();
                }
            }
        }
    }
}
