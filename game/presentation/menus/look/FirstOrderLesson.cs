namespace Vrelworks.Orchado;

/// <summary>Starts the lesson about the first order as soon as no menu covers the orders.</summary>
internal static class FirstOrderLesson
{
    /// <summary>Triggers the lesson about the first order, unless the player has completed it.</summary>
    public static void Trigger()
    {
        if (PlayerUtils.game.player.tutorialData?.GetValueOrDefault(Lessons.Order) != true)
        {
            TutorialController.context.AddTrigger("discovered_level2_tomato");
        }
    }
}
