using Nexo;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>Gold and experience, which run to their new values.</summary>
    public static class Player
    {
        private const string Gold = "player.gold";
        private const string Progress = "player.xpProgress";

        private static Tween? _goldTween;
        private static Tween? _xpTween;

        static Player() => ProcessState.OnReset(static () => _goldTween = _xpTween = null);

        public static void UpdateGold()
        {
            var (shown, owned) = (uiContext.GetValue<int>(Gold), PlayerUtils.game.player.softCurrency);
            _goldTween?.Cancel();
            _goldTween = Tweens.Value(0, 1, 1, part => uiContext.SetValue(Gold, (int)double.Lerp(shown, owned, part)));
        }

        /// <summary>Fills the bar; when the level has risen, first to its end and then anew.</summary>
        public static void UpdateXp()
        {
            var player = PlayerUtils.game.player;
            uiContext.SetValue("player.xpLevel", player.xpLevel);
            var shown = uiContext.GetValue<float>(Progress);
            var reached = (float)(player.xpAfterCurrentLevel / (double)PlayerUtils.xpForNextLevel());
            _xpTween?.Cancel();
            _xpTween = reached < shown
                ? Fill(shown, 1, 1 - reached).OnComplete(() => _xpTween = Fill(0, reached, shown))
                : Fill(shown, reached, 1);
        }

        private static Tween Fill(float from, float to, float seconds) =>
            Tweens.Value(from, to, seconds, static progress => uiContext.SetValue(Progress, progress));
    }
}
