/*
 * Checks that progress survives a crash: a harvested plant, the order delivered from that harvest
 * and its reward must all still be settled after the restart.
 */
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class DeliveryTests
{
    [Fact]
    public void ACrashAfterADeliveryDoesNotRestoreTheHarvest()
    {
        using var farm = new RunningFarm();
        var plant = farm[3, 3]!;
        plant.crop.data.fruitAmount = 6;
        plant.isHarvest = true;
        // The flag takes effect when a frame runs, which moves the six tomatoes into the storage
        // that the delivery draws on.
        farm.Host.RunFrames();
        var order = farm.Player.orders.activeOrders[0];
        var goldBefore = farm.Player.softCurrency;
        Assert.True(GameServices.GetOrders().tryCompleteQuest(order.id));

        farm.RestartAfterCrash();
        Assert.Equal(0, farm[3, 3]!.crop.data.fruitAmount);
        Assert.Equal(6 - order.requirements["tomato"], ProductUtils.GetNumberOfProduct("tomato"));
        Assert.Equal(goldBefore + order.rewardGold, farm.Player.softCurrency);

        // A new player has the orders 1 to 4. The first one was delivered.
        Assert.Equal([2, 3, 4], farm.Player.orders.activeOrders.Select(static remainingOrder => remainingOrder.id));
    }
}
