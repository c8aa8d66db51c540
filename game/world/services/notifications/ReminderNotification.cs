/*
 * Pairs each reminder's id with its interchangeable texts, while the delays are set in
 * NotificationProvider. When the game pauses or the provider is destroyed with notifications
 * enabled, SetNotifications hands these instances to Schedule, which picks a text by random index
 * and passes Id on as identifier and sort key. Texts must therefore hold at least one entry.
 */
namespace Vrelworks.Orchado;

/// <summary>A notification that invites the player to return. One of its texts is selected at random.</summary>
internal sealed record ReminderNotification(int Id, params string[] Texts)
{
    public static readonly ReminderNotification AfterOneDay = new(
        NotificationProvider.ID_1D_NOTIFICATION,
        "Your farm awaits!",
        "A new day dawns on your farm. Come collect today's produce!",
        "It's a new day in Pellbury. Your farm needs harvesting!");

    public static readonly ReminderNotification AfterThreeDays = new(
        NotificationProvider.ID_3D_NOTIFICATION,
        "You're losing time! Come harvest your crops so they can grow more produce!",
        "Your plants are waiting for you! Come!",
        "Daylight is burning! Collect your produce so your plants can keep growing!");

    /// <summary>
    /// Fires seven days after the pause, so texts that mention a week depend on the delay in
    /// SetNotifications.
    /// </summary>
    public static readonly ReminderNotification AfterAWeek = new(
        NotificationProvider.ID_7D_NOTIFICATION,
        "It's been a while since you've looked after your farm. Come check out how your plants are doing!",
        "Your plants haven't seen you in over a week. They can't keep producing without your help!",
        "Plants are living things, too. Come look after your crops to collect more produce!",
        "Your crops are still waiting to be harvested!");

    /// <summary>
    /// Skipped when getCooldownUntilFullOrNull returns null.
    /// </summary>
    public static readonly ReminderNotification OrdersReady = new(
        NotificationProvider.ID_ORDERS_READY_NOTIFICATION,
        "Orders are in! Come sell your crops to earn some gold!",
        "You have new orders! Come fill them to buy more crops!",
        "There are new orders to complete! Fill them to grow your farm!");

    /// <summary>
    /// Timed by the longest remaining fill time, so "all of your plants" holds: with 60 and 300
    /// seconds left, it fires after 300. Skipped at 0.
    /// </summary>
    public static readonly ReminderNotification HarvestReady = new(
        NotificationProvider.ID_HARVEST_READY_NOTIFICATION,
        "Come collect your produce! All of your plants are ready for harvest.",
        "Your plants are ready for harvest! Collect your earnings to keep growing!",
        "It's harvest time! Come collect the fruits of your labours!");
}
