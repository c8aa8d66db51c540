namespace Vrelworks.Orchado;

/// <summary>The lesson about the first order waits until no menu is in its way.</summary>
internal static class FirstOrder
{
    /// <summary>Lets the lesson begin, unless the player has had it.</summary>
    public static void Remind()
    {
        if (PlayerUtils.game.player.tutorialData?.GetValueOrDefault(Lessons.Order) != true)
        {
            TutorialController.context.AddTrigger("discovered_level2_tomato");
        }
    }
}
