using Nexo;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>Provides the displayed values of the player's gold and experience, which change gradually.</summary>
    public static class Player
    {
        private const string GoldPath = "player.gold";
        private const string ProgressPath = "player.xpProgress";

        public static void UpdateGold()
        {
            var gold = game!.player.softCurrency;
            if (uiContext.GetValue(GoldPath) is not int shownGold)
            {
                uiContext.SetValue(GoldPath, gold);
                return;
            }

            // Earlier animations are not cancelled. The latest one ends last, with the current amount.
            Tweens.Value(0, 1, seconds: 1, ShowStep, GetTweenOwner("gold animation"));

            void ShowStep(float progress) => uiContext.SetValue(GoldPath, (int)double.Lerp(shownGold, gold, progress));
        }

        /// <summary>
        /// Animates the bar that shows the progress to the next level. After a level-up, the bar fills up completely and restarts from
        /// zero.
        /// </summary>
        public static void UpdateXp()
        {
            var player = game!.player;
            uiContext.SetValue("player.xpLevel", player.xpLevel);
            var progress = (float)(player.xpAfterCurrentLevel / (double)PlayerUtils.xpForNextLevel());
            if (uiContext.GetValue(ProgressPath) is not float shownProgress)
            {
                uiContext.SetValue(ProgressPath, progress);
                return;
            }

            var tweenOwner = GetTweenOwner("experience animation");
            Tweens.Cancel(tweenOwner);
            var isLevelUp = progress < shownProgress;
            if (isLevelUp)
            {
                Fill(from: shownProgress, to: 1, seconds: 1 - progress)
                    .OnComplete(() => Fill(from: 0, to: progress, seconds: shownProgress));
            }
            else
            {
                Fill(from: shownProgress, to: progress, seconds: 1);
            }

            Tween Fill(float from, float to, float seconds) =>
                Tweens.Value(from, to, seconds, static value => uiContext.SetValue(ProgressPath, value), tweenOwner);
        }

        /// <summary>
        /// Returns the scene object that runs the animation of a displayed number. It is the first object of the scene, so that it is found
        /// quickly.
        /// </summary>
        private static SceneObject GetTweenOwner(string name)
        {
            var owner = SceneObject.Find(name);
            if (owner == null)
            {
                owner = SceneObject.Create(name);
                owner.MakeFirstSibling();
            }

            return owner;
        }
    }
}
