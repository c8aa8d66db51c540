using Nexo;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>Gold and experience, which run from the values that are shown to the new ones.</summary>
    public static class Player
    {
        private const string Gold = "player.gold";
        private const string Progress = "player.xpProgress";

        public static void UpdateGold()
        {
            var owned = game!.player.softCurrency;
            if (uiContext.GetValue(Gold) is not int shown)
            {
                uiContext.SetValue(Gold, owned);
                return;
            }

            Tweens.Value(0, 1, 1, part => uiContext.SetValue(Gold, (int)double.Lerp(shown, owned, part)), FindCarrier("gold animation"));
        }

        /// <summary>Fills the bar; when the level has risen, first to its end and then anew.</summary>
        public static void UpdateXp()
        {
            var player = game!.player;
            uiContext.SetValue("player.xpLevel", player.xpLevel);
            var reached = (float)(player.xpAfterCurrentLevel / (double)PlayerUtils.xpForNextLevel());
            if (uiContext.GetValue(Progress) is not float shown)
            {
                uiContext.SetValue(Progress, reached);
                return;
            }

            var carrier = FindCarrier("experience animation");
            Tweens.Cancel(carrier);
            if (reached < shown)
            {
                Fill(shown, 1, 1 - reached).OnComplete(() => Fill(0, reached, shown));
            }
            else
            {
                Fill(shown, reached, 1);
            }

            Tween Fill(float from, float to, float seconds) =>
                Tweens.Value(from, to, seconds, static progress => uiContext.SetValue(Progress, progress), carrier);
        }

        /// <summary>The object to which the tweens of a value belong. It stands first in the scene, where it is found at once.</summary>
        private static SceneObject FindCarrier(string name)
        {
            var carrier = SceneObject.Find(name);
            if (carrier == null)
            {
                carrier = SceneObject.Create(name);
                carrier.MoveToFirst();
            }

            return carrier;
        }
    }
}
