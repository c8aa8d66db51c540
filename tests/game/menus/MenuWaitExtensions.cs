namespace Game.Tests.Menus;

/// <summary>Extension method for waiting in tests of menus.</summary>
internal static class MenuWaitExtensions
{
    extension(HeadlessGame game)
    {
        /// <summary>Waits until a menu or popup that opens or closes has finished its animation.</summary>
        public void WaitForMenuAnimation() => game.Host.Run(0.7);
    }
}
