using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays a crop. It sparkles while fruit can be harvested, and sways when it has as much fruit as it can hold.</summary>
public sealed class CropViewController : SpriteViewController
{
    /// <summary>The sorting order of the sparkles relative to the plant.</summary>
    private const int SparklesOrder = 7;

    private bool isAnimating;
    private int _shownFruitAmount;

    /// <summary>The sparkles that are shown while fruit can be harvested.</summary>
    public SceneObject readyParticle = null!;

    public override void Show(bool animated)
    {
        _shownFruitAmount = entity.crop.data.fruitAmount;
        base.Show(animated);
    }

    public override void UpdateVisual()
    {
        var crop = entity.crop.data;
        var capacity = CropUtils.GetCropConfig(crop).capacity[crop.level - 1];
        var isUnidentified = crop.level == 1 && entity.isUnidentifiedSeed;
        if (isUnidentified)
        {
            // The sprite of the seed follows the sprites of all levels.
            var seedLevel = ConfigUtils.config.unidentifiedCrop.maxLevel + 1;
            visual.Sprite = CropVisualFactory.Instance.GetCropImage("unidentified", seedLevel, hasSeedBoost: false);
        }
        else
        {
            ShowPlant(crop, isFull: crop.fruitAmount == capacity);
        }

        ShowFruit(crop.fruitAmount, capacity);
    }

    public override void SetSortingOrder()
    {
        base.SetSortingOrder();
        readyParticle.Get<ParticleSystem>()!.SortingOrder = visual.SortingOrder + SparklesOrder;
    }

    /// <summary>Makes the plant sway until it is harvested, to show that it cannot hold more fruit.</summary>
    public void AnimatePlant()
    {
        Sway(scale: 1.05f, degrees: 2).OnComplete(SwayBack);

        void SwayBack() => Sway(scale: 0.95f, degrees: -2).OnComplete(Repeat);

        void Repeat()
        {
            if (isAnimating)
            {
                AnimatePlant();
            }
        }
    }

    public void UpgradeAnimation() => Pulse(scale: 1.8f, seconds: 0.1f);

    /// <summary>Shows the name of a crop that was unidentified until now.</summary>
    public void ShowCropName()
    {
        AnimationUtils.CreateArrivalEffect(entity);
        if (CameraInputController.IsInView(entity.viewPosition))
        {
            var name = CapitalizedTextBinding.Capitalize(entity.crop.data.id);
            FloatingTextManager.ShowAbove(entity.viewPosition, $"{name}!");
        }
    }

    public override void Reset()
    {
        base.Reset();
        StopSwaying();
    }

    private void ShowPlant(CropGridData crop, bool isFull)
    {
        visual.Sprite = CropVisualFactory.Instance.GetCropImage(crop.id, crop.level, isFull && crop.hasSeedBoost);
        if (!isFull)
        {
            StopSwaying();
        }
        else if (!isAnimating)
        {
            Tweens.Cancel(visual.Object);
            isAnimating = true;
            AnimatePlant();
        }
    }

    private void ShowFruit(int amount, int capacity)
    {
        var fullness = capacity > 0 ? amount / (float)capacity : 0;
        readyParticle.SetActive(amount > 0);
        readyParticle.Get<ParticleSystem>()!.SetFullness(fullness);

        var hadFruit = _shownFruitAmount > 0;
        var hasFruit = amount > 0;
        if (hadFruit != hasFruit)
        {
            body.Squash(strength: 0.2f);
        }

        _shownFruitAmount = amount;
    }

    /// <summary>Animates the plant's scale and rotation to the given values.</summary>
    private Tween Sway(float scale, float degrees)
    {
        var plant = visual.Object;
        return Tweens.Start(plant, 0.5f, GetScaleAndAngle, ApplyScaleAndAngle).WithEase(Ease.InOutSine);

        // The tween stores a single start vector: X is the scale, and Y is the angle.
        Vector3 GetScaleAndAngle() => new(plant.LocalScale.X, plant.LocalAngles.Z, 0);

        void ApplyScaleAndAngle(float progress, Vector3 start)
        {
            plant.LocalScale = new Vector3(float.Lerp(start.X, scale, progress));
            plant.LocalAngles = new Vector3(0, 0, float.Lerp(start.Y, degrees, progress));
        }
    }

    private void StopSwaying()
    {
        Tweens.Cancel(visual.Object);
        isAnimating = false;
        visual.Object.LocalScale = Vector3.One;
        visual.Object.LocalAngles = Vector3.Zero;
    }
}
