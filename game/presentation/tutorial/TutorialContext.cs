namespace Vrelworks.Orchado;

/// <summary>The names of what has happened so far, for which lessons wait.</summary>
public class TutorialContext
{
    public void AddTrigger(string triggerName)
    {
    }
}
