namespace Vrelworks.Orchado;

/// <summary>What a building looks like.</summary>
public class BuildingViewController : ViewController
{
    public void UpdateVisual()
    {
    }

    public void UpdateTimer()
    {
    }

    public void UpgradeAnimation()
    {
    }
}
