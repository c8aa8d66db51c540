namespace Vrelworks.Orchado;

/// <summary>Displays an unidentified crop. It stays hidden while its seed is still flying to the tile.</summary>
public sealed class UnidentifiedCropViewController : SpriteViewController
{
    public override void UpdateVisual()
    {
        var crop = entity.unidentifiedCrop;
        visual.Sprite = CropVisualFactory.Instance.GetCropImage(crop.data.id, crop.data.level, hasSeedBoost: false);
        if (crop.isVisible && !Object.ActiveSelf)
        {
            CreateAnimation();
        }

        Object.SetActive(crop.isVisible);
    }

    public void UpgradeAnimation() => Pulse(scale: 1.4f, seconds: 0.2f);
}
