namespace Vrelworks.Orchado;

/// <summary>Draws daily challenges and tells what they pay.</summary>
public static class DailyChallengeUtils
{
    public static DailyChallenge CreateDailyChallenge() => new() { orders = [] };

    public static int GetAmountOfOrders() => 1;

    public static string GetOrderCropId() => "tomato";

    public static int GetOrderCropLevel() => 1;

    public static bool IsOrderValid(List<DailyChallengeOrder> orders, DailyChallengeOrder newOrder) =>
        !orders.Exists(order => order.type == newOrder.type);

    public static int GetCoinReward(DailyChallenge dc) => 0;

    public static int GetXPReward(DailyChallenge dc) => 0;
}
