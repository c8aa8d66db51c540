namespace Vrelworks.Orchado;

/// <summary>What an animal pen looks like.</summary>
public class AnimalViewController : ViewController
{
    public void UpdateVisual()
    {
    }

    public void Ready()
    {
    }
}
