namespace Vrelworks.Orchado;

/// <summary>What a crop looks like.</summary>
public class CropViewController : ViewController
{
    public void UpdateVisual()
    {
    }

    public void UpgradeAnimation()
    {
    }
}
