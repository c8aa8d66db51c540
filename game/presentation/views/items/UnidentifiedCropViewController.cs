namespace Vrelworks.Orchado;

/// <summary>What an unidentified crop looks like; one whose seed still flies is not seen.</summary>
public sealed class UnidentifiedCropViewController : PictureViewController
{
    public override void UpdateVisual()
    {
        var crop = entity.unidentifiedCrop;
        visual.Sprite = CropVisualFactory.Instance.GetCropImage(crop.data.id, crop.data.level, false);
        if (crop.isVisible && !Object.ActiveSelf)
        {
            CreateAnimation();
        }

        Object.SetActive(crop.isVisible);
    }

    public void UpgradeAnimation() => Swell(1.4f, 0.2f);
}
