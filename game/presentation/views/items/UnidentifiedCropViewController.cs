namespace Vrelworks.Orchado;

/// <summary>What an unidentified crop looks like.</summary>
public class UnidentifiedCropViewController : ViewController
{
    public void UpdateVisual()
    {
    }

    public void UpgradeAnimation()
    {
    }
}
