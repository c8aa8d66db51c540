using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Leads a new player through the first steps.</summary>
public class TutorialController
{
    static TutorialController() => ProcessState.OnReset(static () => context = new TutorialContext());

    public static TutorialContext context { get; private set; } = new();
}
