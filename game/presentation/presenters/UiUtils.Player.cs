using Nexo;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>Provides the player's gold and experience, which change gradually from the displayed values to the new ones.</summary>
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

        /// <summary>Animates the progress bar. After a level-up, the bar fills up completely and restarts from zero.</summary>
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

        /// <summary>Returns the object that owns the tweens of a value. It is the first object of the scene, so that it is found quickly.</summary>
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
