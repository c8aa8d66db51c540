namespace Vrelworks.Orchado;

/// <summary>What an animal pen looks like.</summary>
public class AnimalViewController : ViewController
{
    public void UpdateVisual()
    {
    }

    public void UpdateTimer()
    {
    }

    public void UnderConstruction()
    {
    }

    public void Ready()
    {
    }
}
